#pragma once

#include "registers/common/people/tax_code.h"
#include "registers/common/status/status_engine.h"
#include "support/test_register.h"

// An order whose own data, and whose members' data, are fit to be sent.
struct UfficioInRegola : RegistroProva
{
    explicit UfficioInRegola(const QString &edizione = u"TESSAVORNE"_s) : RegistroProva(edizione)
    {
        db.esegui(u"UPDATE collegio_provinciale SET cd_piva = '01234567897', ds_citta = 'Forlì', cd_sg_prov = 'FC'"_s);
        sessione.collegio = Collegio::leggi(db);
    }

    static QString codiceDi(const QString &cognome)
    {
        return CodiceFiscale::calcola({cognome, u"ANNA"_s, u"F"_s, {1970, 1, 1}}, u"A944"_s);
    }

    // Registered on 12/05/2010.
    int membro(const QString &cognome, const QVariantMap &altro = {})
    {
        QVariantMap valori{{u"cd_fiscale"_s, codiceDi(cognome)},  {u"dt_nascita"_s, QDate(1970, 1, 1)},
                           {u"ds_luogo_nascita"_s, u"BOLOGNA"_s}, {u"cd_sg_prov_nascita"_s, u"BO"_s},
                           {u"ds_ind_res"_s, u"VIA PO 1"_s},      {u"cd_cap_res"_s, u"40026"_s},
                           {u"ds_comune_res"_s, u"IMOLA"_s},      {u"cd_sg_prov_res"_s, u"BO"_s}};
        valori.insert(altro);
        return iscritto(cognome, u"ANNA"_s, valori);
    }

    // The same day, on the Elenco Speciale alone.
    int inElenco(const QString &cognome, const QVariantMap &altro = {})
    {
        const int chiave = membro(cognome, altro);
        db.esegui(u"UPDATE status_ragioniere SET cd_evento = 'EL' WHERE cd_matr = ?"_s, chiave);
        clsStatus(sessione).ricostruisci(chiave);
        return chiave;
    }

    // "CA DI": type and motive. His status follows.
    void evento(int cdMatr, QStringView codici, QDate giorno, const QVariantMap &altro = {})
    {
        QVariantMap valori{{u"cd_matr"_s, cdMatr},
                           {u"cd_evento"_s, u"AL"_s},
                           {u"nr_albo"_s, 1},
                           {u"nr_collegio"_s, cdMatr + 100},
                           {u"cd_tip_evento"_s, codici.left(2).toString()},
                           {u"cd_mot_evento"_s, codici.mid(3).toString()},
                           {u"dt_evento"_s, giorno}};
        valori.insert(altro);
        db.inserisci(u"status_ragioniere"_s, valori);
        if (codici == u"IS RE")
            cambia(cdMatr, {{u"dt_iscrizione"_s, giorno}});
        clsStatus(sessione).ricostruisci(cdMatr);
    }

    void sospendi(int cdMatr, QDate dal, QDate al)
    {
        evento(cdMatr, u"IS SO", dal, {{u"dt_dec_canc"_s, dal}, {u"dt_fine_sosp"_s, al}});
    }

    void cambia(int cdMatr, const QVariantMap &valori)
    {
        db.aggiorna(u"ragioniere"_s, valori, {u"cd_matr = ?"_s, {cdMatr}});
    }

    // The first column of each row.
    QStringList testi(const QString &sql)
    {
        QStringList letti;
        for (const Riga &riga : db.righe(sql))
            letti << riga.testo(0);
        return letti;
    }

    // The user chooses this file next.
    QString sceglie(const QString &nome)
    {
        dialogo.scrivi(uscita.filePath(nome));
        return uscita.filePath(nome);
    }

    QTemporaryDir uscita;
};
