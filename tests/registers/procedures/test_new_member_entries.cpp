/*
 * Checks that concluding a new member's registration can hand him the register entries he wrote
 * earlier as an outside correspondent.
 */
#include "registers/procedures/deliberations.h"
#include "support/test_entries.h"
#include "support/test_main.h"

class TestNewMemberEntries : public QObject
{
    Q_OBJECT

private slots:
    void aRegistrationOffersHimWhatHeWroteAsACorrespondent()
    {
        RegistroProva prova;
        const int membro = prova.iscritto(u"ROSSI"_s, u"ANNA"_s, {{u"cd_fiscale"_s, u"RSS"_s}});
        // Has the surname and tax code RSS of the member, under an id of its own.
        prova.db.esegui(
            u"INSERT INTO prot_corrispondenti (id, denominazione, cd_fiscale) VALUES (9, 'ROSSI', 'RSS')"_s);
        registra(prova, {2026, 0, 1, u"IN"_s}, {{u"tipo_corrispondente"_s, u"C"_s}, {u"id_corrispondente"_s, 9}});

        Delibere::concludi(prova.sessione, {membro, {}}); // a cancellation asks nothing
        // Set before the call, because the question comes up inside concludi.
        prova.dialogo.rispondi(Risposta::Si);
        Delibere::concludi(prova.sessione, {membro, {.iscrizione = 12}});
        QCOMPARE(colonnaDi(prova.db, u"SELECT tipo_corrispondente || id_corrispondente FROM prot_registrazione"_s),
                 QStringList{u"A%1"_s.arg(membro)});
    }
};

PROVA(TestNewMemberEntries)
#include "test_new_member_entries.moc"
