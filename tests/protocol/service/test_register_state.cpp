#include "core/setting_names.h"
#include "protocol/service/folders.h"
#include "protocol/service/logs.h"
#include "protocol/service/mailboxes.h"
#include "protocol/service/numbering.h"
#include "protocol/service/preservation_account.h"
#include "protocol/service/register_days.h"
#include "support/test_entries.h"
#include "support/test_main.h"

using namespace Protocollo;

class TestRegisterState : public QObject
{
    Q_OBJECT

private slots:
    void eachSequenceHasItsOwnNextNumber()
    {
        RegistroProva prova;
        QVERIFY(!DataUltimoProtocollo(prova.db, false).data.isValid());
        registra(prova, {2003, 3, 50, u"IN"_s}, {{u"dt_protocollo"_s, QDate(2003, 3, 1)}});
        registra(prova, {2026, 0, 41, u"IN"_s});
        registra(prova, {2026, 0, 7, u"INT"_s});
        const auto prossimo = [&](int anno, int mese, QString tipo) {
            return NewIdProt(prova.sessione, anno, mese, tipo);
        };
        QCOMPARE(prossimo(2003, 3, u"IN"_s), 51);
        QCOMPARE(prossimo(2003, 3, u"OUT"_s), 1);
        QCOMPARE(prossimo(2003, 4, u"IN"_s), 1);
        QCOMPARE(prossimo(2026, 0, u"OUT"_s), 42);
        QCOMPARE(prossimo(2026, 0, u"INT"_s), 8);
        QCOMPARE(DataUltimoProtocollo(prova.db, false).data, QDate(2026, 3, 16));
        QCOMPARE(DataUltimoProtocollo(prova.db, false).numero, 50);
        QCOMPARE(DataUltimoProtocollo(prova.db, true).numero, 7);
    }

    void holidaysLengthenTheDaysBack()
    {
        const std::vector<std::pair<QDate, int>> casi{{{2025, 4, 23}, 2},  {{2026, 1, 5}, 4},   {{2025, 4, 22}, 5},
                                                      {{2026, 1, 2}, 3},   {{2025, 12, 29}, 6}, {{2025, 12, 27}, 4},
                                                      {{2022, 12, 27}, 6}, {{2026, 6, 3}, 3},   {{2038, 4, 27}, 5},
                                                      {{2008, 3, 25}, 5},  {{2026, 3, 17}, 4},  {{2027, 10, 5}, 5}};
        for (const auto &[oggi, giorni] : casi)
            QVERIFY2(MaxGiorniDataProtocollo(oggi) == giorni, qPrintable(oggi.toString()));
    }

    void theLastDailyRegisterIsTheEveOfTheFirstUntilThereIsOne()
    {
        RegistroProva prova;
        QVERIFY(!DataUltimoRegistroGiornaliero(prova.sessione).isValid());
        prova.impostazioni.imposta(Impostazioni::DataProtocolloInformatico, QDate(2026, 3, 18));
        QVERIFY(!DataUltimoRegistroGiornaliero(prova.sessione).isValid());
        prova.impostazioni.imposta(Impostazioni::DataProtocolloInformatico, QDate(2026, 3, 1));
        prova.db.esegui(u"INSERT INTO prot_rgp (dt_protocollo) VALUES ('2026-03-10')"_s);
        QCOMPARE(DataUltimoRegistroGiornaliero(prova.sessione), QDate(2026, 3, 10));
        QCOMPARE(DataUltimoRegistroGiornaliero(prova.sessione, true), QDate(2026, 2, 28));
    }

    void receiptAndDispatchAreCheckedAgainstTheEntry()
    {
        DialogoProva dialogo;
        const QDate giorno(2026, 3, 16);
        QVERIFY(CheckDtRicevSped(dialogo, u"IN"_s, giorno, giorno));
        QCOMPARE(rifiutoDi([&] { CheckDtRicevSped(dialogo, u"OUT"_s, giorno, {}, u" 12 "_s); }),
                 u"Attenzione, la data del ricevimento è errata o mancante! (12)"_s);
        QVERIFY(
            rifiutoDi([&] { CheckDtRicevSped(dialogo, u"IN"_s, giorno, giorno.addDays(1)); }).contains(u"successiva"));
        for (const Risposta risposta : {Risposta::Si, Risposta::No}) {
            dialogo.rispondi(risposta);
            QCOMPARE(CheckDtRicevSped(dialogo, u"OUT"_s, giorno, giorno.addDays(-1)), risposta == Risposta::Si);
        }
    }

    void foldersAreNamedAfterTheEntry()
    {
        RegistroProva prova;
        const qsizetype radice = prova.sessione.cartelle.scan().size();
        const auto cartella = [&](const Chiave &chiave) {
            return cartellaAllegati(prova.sessione, chiave).mid(radice);
        };
        const auto pagine = [&](const Chiave &chiave) { return CalcolaPercorso(prova.sessione, chiave).mid(radice); };
        QCOMPARE(cartella({2003, 3, 125, u"OUT"_s}), u"IN-OUT/2003/2003-03-125-OUT"_s);
        QCOMPARE(cartella({2024, 0, 125, u"IN"_s}), u"IN-OUT/2024/2024-125"_s);
        QCOMPARE(cartella({2003, 3, 7, u"INT"_s}), u"INT/2003/2003-03-7"_s);
        QCOMPARE(pagine({2024, 0, 125, u"IN"_s}), u"2024-00-125"_s);
        prova.impostazioni.ScriviByNome(u"CartellaImmaginiAnnuale"_s, u"0"_s);
        prova.impostazioni.ScriviByNome(u"ImmaginiSenzaMese"_s, u"0"_s);
        QCOMPARE(pagine({2024, 3, 7, u"INT"_s}), u"INT/2024/INT2024-7"_s);
        QVERIFY(QFileInfo(ProtDir(prova.sessione, 2025)).isDir());
        QCOMPARE(rifiutoDi([&] { ProtDir(prova.sessione, 2101); }), u"Anno errato!"_s);
    }

    void anOperatorIsNotifiedOfAnEntryOnce()
    {
        RegistroProva prova;
        const Chiave chiave{2026, 0, 1, u"IN"_s};
        for (int volta = 0; volta < 2; ++volta) {
            RegProtAttivita(prova.sessione, chiave, u"Letto"_s, u"ANNA"_s);
            RegProtAttivita(prova.sessione, chiave, u"Guarda"_s, u"ANNA"_s, true);
        }
        RegProtAttivita(prova.sessione, {2026, 0, 1, u"INT"_s}, u"Altro"_s, u"ANNA"_s, true);
        QCOMPARE(colonnaDi(prova.db, u"SELECT attivita || cd_notifica FROM prot_reg_att ORDER BY Progressivo"_s),
                 QStringList({u"Letto"_s, u"GuardaS"_s, u"Letto"_s, u"AltroS"_s}));
        RegProtModifica(prova.sessione, chiave, u"Oggetto"_s, u"  "_s);
        QCOMPARE(colonnaDi(prova.db, u"SELECT cd_utente || ' ' || dataora FROM prot_reg_mod"_s),
                 QStringList{prova.sessione.utente.codice + u" 2026-03-16 10:30:00"_s});
    }

    void anOldMailboxIsReadAndStoredProtected()
    {
        RegistroProva prova;
        prova.impostazioni.ScriviByNome(u"ProtocolloCfgImap2"_s, u"PEC"_s,
                                        u"<ImapServer>imap.esempio.it<ImapPort>993<ImapSSL>-1<ImapPassword>vecchia"
                                        "<Utenti>|ANNA||LUCA|"_s);
        AccountImap account = LeggiCfgImap(prova.sessione, 2);
        QVERIFY(account
                == AccountImap({.nome = u"PEC"_s,
                                .ImapServer = u"imap.esempio.it"_s,
                                .ImapPort = 993,
                                .ImapSSL = true,
                                .ImapPassword = u"vecchia"_s,
                                .Utenti = {u"ANNA"_s, u"LUCA"_s}}));
        account.ImapPassword = u" a<b "_s;
        SalvaCfgImap(prova.sessione, 2, account);
        QVERIFY(LeggiCfgImap(prova.sessione, 2) == account);
        const auto voce = *prova.impostazioni.LeggiByNome(u"ProtocolloCfgImap2"_s);
        QVERIFY(voce.note.isEmpty() && !voce.dati.contains(u"a<b"));

        SalvaCfgImap(prova.sessione, 5, {.nome = u"Di tutti"_s});
        QCOMPARE(postiImapUtente(prova.sessione), QList{5});
        prova.sessione.utente.codice = u"LUCA"_s;
        QCOMPARE(postiImapUtente(prova.sessione), QList({2, 5}));
    }

    void thePreservationPasswordIsStoredProtected()
    {
        RegistroProva prova;
        QVERIFY(!LeggiParamSdC(prova.sessione).completi());
        const ParametriSdC parametri{{}, u"C1"_s, u"E1"_s, u"segreta"_s, u"RGP"_s, ParametriSdC::Manuale};
        SalvaParamSdC(prova.sessione, parametri);
        QVERIFY(LeggiParamSdC(prova.sessione) == parametri && parametri.completi());
        QVERIFY(!prova.db.esiste(u"SELECT 1 FROM collegio_provinciale WHERE pwd_soap_SdC LIKE '%segreta%'"_s));
    }
};

PROVA(TestRegisterState)
#include "test_register_state.moc"
