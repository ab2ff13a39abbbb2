#pragma once

#include "core/setting_names.h"
#include "core/users.h"
#include "protocol/service/pickers.h"
#include "support/driver.h"
#include "support/stand_in.h"
#include "support/test_entries.h"

#include <QAbstractEventDispatcher>

// A register, waiting for its user: until then nobody else could write.
inline std::unique_ptr<Pilota> apriRegistro(const Sessione &sessione, const QString &tipo)
{
    auto finestra = std::make_unique<Pilota>(sessione, u"frmProtRegistrazione", Passaggio{.operazione = tipo});
    emit QAbstractEventDispatcher::instance()->aboutToBlock();
    return finestra;
}

// Monday 16/03/2026, the electronic register on and closed up to yesterday, last number 41.
struct Ufficio : RegistroProva
{
    Ufficio()
    {
        impostazioni.ScriviByNome(u"ProtocolloInformatico"_s, u"1"_s);
        impostazioni.imposta(Impostazioni::DataProtocolloInformatico, dialogo.oggi());
        db.eseguiTutti(u"INSERT INTO prot_contenuti (id, descr) VALUES (1, 'Iscritti'), (2, 'Fattura PA');"
                       "INSERT INTO prot_corrispondenti (id, denominazione, pec, cd_partita_iva) "
                       "VALUES (1, 'COMUNE', 'comune@pec.it', '01234567890')"_s);
        registra(*this, {2026, 0, 41, u"OUT"_s}, {{u"tipo_corrispondente"_s, u"C"_s}, {u"id_corrispondente"_s, 1}});
    }

    std::unique_ptr<Pilota> apri(const QString &tipo) const { return apriRegistro(sessione, tipo); }
    void scegli(Pilota &finestra, const Protocollo::Corrispondente &parte)
    {
        corrispondenti.esito = {.dati = Protocollo::CorrispondenteScelto{parte}, .confermato = true};
        finestra.premi(u"cmdCorrispondente");
    }
    // Says yes, and returns the last thing that he was told.
    QString conferma(Pilota &finestra, const QString &pulsante = u"cmdConferma"_s)
    {
        dialogo.rispondi(Risposta::Si);
        finestra.premi(pulsante);
        return detto();
    }
    QString detto()
    {
        const QStringList detti = dialogo.detti();
        return detti.value(detti.size() - 1);
    }
    QStringList leggi(const QString &sql) { return colonnaDi(db, sql); }

    const int rossi = iscritto(u"ROSSI"_s, u"ANNA"_s,
                               {{u"ds_legalmail"_s, u"anna@pec.it"_s}, {u"cd_fiscale"_s, u"RSSNNA80A41A944X"_s}});
    const int verdi = iscritto(u"VERDI"_s, u"UGO"_s, {{u"ds_legalmail"_s, QVariant()}});
    Controfigura corrispondenti{u"frmProtRicCorrispondente"};
    Controfigura argomenti{u"frmProtSelContenuti",
                           Passaggio{.dati = Protocollo::SceltaArgomenti{{1}}, .confermato = true}};
};

// Lucia's, who administers nothing.
struct AltraPostazione
{
    explicit AltraPostazione(Ufficio &ufficio)
        : db(ufficio.db.percorso()),
          impostazioni(db),
          sessione{db,
                   ufficio.sessione.schema,
                   ufficio.sessione.edizione,
                   ufficio.sessione.collegio,
                   ufficio.sessione.cartelle,
                   impostazioni,
                   dialogo,
                   {.codice = u"LUCIA"_s, .livello = u"2"_s, .diritti = Utenti::dirittiDelRuolo(u"2"_s)}}
    {
        Utenti::crea(db, sessione.edizione, sessione.utente, u"segreta12"_s);
    }

    Database db;
    clsVekGenerali impostazioni;
    DialogoProva dialogo;
    const Sessione sessione;
};
