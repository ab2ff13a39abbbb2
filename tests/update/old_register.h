#pragma once

#include "support/test_register.h"
#include "update/run.h"

// A register that nobody has open, and a copy of the release's reference database to update it from.
class RegistroVecchio
{
public:
    explicit RegistroVecchio(const QString &edizione = u"TESSAVORNE"_s, bool popolato = false);

    void sql(const QString &istruzioni) const; // without regard to relations
    QString valore(const QString &sql) const; // all rows: "a,b;c,d"
    QStringList schema() const;
    QMap<QString, QString> dati() const; // of each table
    Aggiornamento::Esito aggiorna(const QString &programma = {}); // answers Yes to what an update asks once

    const QTemporaryDir cartella;
    const QString applicazione;
    const QString percorso = cartella.filePath(u"Db/Kestrova.mdb"_s);
    const QString riferimento = cartella.filePath(u"Brunnak.mdb"_s);
    struct : DialogoProva
    {
        Risposta unaVolta = Risposta::Si;
        Risposta domanda(const QString &testo, const QString &titolo, std::initializer_list<Risposta> risposte,
                         Icona icona, std::optional<Risposta> predefinita) override
        {
            return testo.startsWith(u"Vuoi") ? unaVolta
                                             : DialogoProva::domanda(testo, titolo, risposte, icona, predefinita);
        }
    } dialogo;
    QString log;
};
