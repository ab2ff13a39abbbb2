#pragma once

#include "exchange/unload/members/member_unload.h"
#include "registers/lists/selection.h"
#include "support/test_register.h"

// A register, and a folder to unload into.
class ProvaScarico : public RegistroProva
{
public:
    using RegistroProva::RegistroProva;

    QString file(const QString &nome = u"l'elenco.mdb"_s) const { return cartella.filePath(nome); }

    void scegliTutti()
    {
        QVariantList chiavi;
        for (const Riga &riga :
             db.righe(u"SELECT cd_matr FROM stato_attuale WHERE NOT fl_iscritto_elenco ORDER BY 1"_s))
            chiavi << riga.intero(0);
        Selezione::scrivi(sessione, chiavi);
    }

    // Unloads everybody, and reads the file back.
    std::vector<Record> scarica(const Scarico::Richiesta &richiesta)
    {
        scegliTutti();
        avvisi = Scarico::scaricaIscritti(sessione, richiesta, {file()}).value();
        return scaricate();
    }

    std::vector<Record> scaricate()
    {
        Database letto(file(), Database::SolaLettura);
        return letto.tutte(u"SELECT * FROM %1 ORDER BY rowid"_s.arg(identificatore(sessione.edizione.professionisti)));
    }

    QTemporaryDir cartella;
    QStringList avvisi;
};
