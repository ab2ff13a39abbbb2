/*
 * Times an application for registration and the council's decision on it, in a copy of the large
 * register. The two steps share richiedente: presenta stores the new applicant's key there and
 * delibera finds his application by it, so one application must go before each decision.
 */
#include "benchmark.h"
#include "register_copy.h"
#include "registers/procedures/applications.h"
#include "registers/procedures/deliberations.h"

// Somebody new applies, and the council registers him: among 30,000 members as among ten.
namespace {

const QVariantMap persona{{u"ds_cognome"_s, u"ROSSI"_s},
                          {u"ds_nome"_s, u"ANNA"_s},
                          {u"cd_sesso"_s, u"F"_s},
                          {u"dt_nascita"_s, u"1985-04-12"_s},
                          {u"ds_luogo_nascita"_s, u"IMOLA"_s},
                          {u"cd_sg_prov_nascita"_s, u"BO"_s},
                          {u"cd_sta_nascita"_s, u"ITA"_s},
                          {u"ds_ind_res"_s, u"VIA EMILIA 1"_s},
                          {u"ds_comune_res"_s, u"IMOLA"_s},
                          {u"cd_cap_res"_s, u"40026"_s},
                          {u"cd_sg_prov_res"_s, u"BO"_s},
                          {u"codice_trib"_s, 1}};

const Misurazione misurazione(u"iscrizione", [](Banco &banco) {
    CopiaRegistro prova(banco);
    // The copy's dialogue has the bench's clock, so application, protocol and decision bear one
    // date.
    const QDate oggi = prova.dialogo.oggi();
    int quanti = 0;
    int richiedente = 0;
    const auto presenta = [&] {
        QVariantMap chi = persona;
        // Counting up gives each applicant a tax code and protocol number of his own: the first
        // gets RSSNNA85D520001X and "prova 1".
        chi[u"cd_fiscale"_s] = u"RSSNNA85D52%1X"_s.arg(++quanti, 4, 10, QChar(u'0'));
        richiedente = Domande::registra(prova.db, {.persona = chi,
                                                   .dati = {{u"cd_mot_evento"_s, u"IS"_s},
                                                            {u"cd_data_pres"_s, oggi},
                                                            {u"dt_protocollo"_s, oggi},
                                                            {u"nr_protocollo"_s, u"prova %1"_s.arg(quanti)}}});
    };
    const auto delibera = [&] {
        const qint64 domanda = Domande::leggi(prova.db, 0, richiedente).riga;
        Delibere::decidi(prova.sessione, {.domanda = domanda, .data = oggi});
    };
    banco.misura(u"domanda di iscrizione"_s, presenta, 5, {.registro = &prova.db, .operazioni = 200});
    // presenta is the preparation here, so its own cost stays out of the decision's time.
    banco.misura(u"delibera che iscrive"_s, delibera, 8, {.prima = presenta, .registro = &prova.db, .operazioni = 300});
});

} // namespace
