#include "checks.h"

#include "fees/collections/statement/statement.h"
#include "fees/files/orders/dues_export.h"
#include "fees/files/orders/mav_selection.h"
#include "fees/files/roll/cnc_export.h"
#include "fees/reminders/defaulters_list.h"

namespace Anni {

// What each owes, has paid and has too much, year by year.
void Controlli::soldi()
{
    for (const Persona *persona :
         m_ufficio.taccuino.tutte([](const Persona &una) { return !una.dovute.empty() || !una.pagamenti.empty(); })) {
        const Quote::Intestatario intestatario =
            Quote::leggiIntestatario(m_ufficio.sessione, {.classe = persona->classe(), .cdMatr = persona->chiave});
        for (const int anno : persona->anni()) {
            const auto estratto = Quote::leggiEstratto(m_db, intestatario, {Quote::AnniEstratto::Singolo, anno});
            const qint64 trovati = (estratto.dovuto - estratto.versato).centesimi();
            if (trovati != persona->deve(anno))
                guasto(u"statement"_s, persona->sigla,
                       u"deve %1 centesimi per il %2, per l'estratto conto %3"_s.arg(persona->deve(anno))
                           .arg(anno)
                           .arg(trovati));
            qint64 aperto = 0;
            for (const Record &dovuta : m_db.tutte(estratto.dovute.testo, estratto.dovute.valori))
                aperto += std::max<qint64>(dovuta.euro(u"residuo").centesimi(), 0);
            if (aperto != std::max<qint64>(persona->deve(anno), 0)) // else lists and orders ask who has paid
                guasto(u"dues-left"_s, persona->sigla,
                       u"deve %1 centesimi per il %2, le sue quote ne chiedono %3"_s.arg(persona->deve(anno))
                           .arg(anno)
                           .arg(aperto));
        }
    }
    for (const Record &riga :
         m_db.tutte(u"SELECT progressivo, cd_tip_collegio, cd_matr, quota_pagataEuro, COALESCE((SELECT "
                    "SUM(ip_versatoEuro) FROM quote_pagate WHERE link_dovuto = progressivo_), 0) FROM "
                    "(SELECT *, progressivo AS progressivo_ FROM quote_dovute)"_s))
        if (riga.euro(3) != riga.euro(4))
            guasto(u"due-paid"_s, sigla(riga.intero(2), riga.testo(1)),
                   u"una quota ha %1 di pagato, i suoi versamenti sono %2"_s.arg(riga.euro(3).testo(),
                                                                                 riga.euro(4).testo()));
}

// Whatever is owed is asked for in the file of its payment kind, and in no other.
void Controlli::incassi()
{
    using namespace Quote;
    const QString anno = QString::number(m_giorno.year());
    std::map<qint64, QStringList> chieste;
    for (const Record &tipo : m_db.tutte(u"SELECT cd_tip_pagamento, fl_ruolo FROM tb_tip_pagamento"_s)) {
        if (tipo.vero(1)) {
            const int aperte = m_db.valore(u"SELECT COUNT(*) FROM quote_dovute WHERE cd_tip_collegio = 'C' AND "
                                           "cd_ann_comp = ? AND cd_tip_pagamento = ? AND "_s
                                               + sqlAperta,
                                           anno, tipo.testo(0))
                                   .toInt();
            const int ruoli = clsExportCNC(m_ufficio.sessione, {})
                                  .ContaRuoli({.Anno = anno, .TipoPagamento = tipo.testo(0), .SoloDaVersare = true});
            if (ruoli != aperte)
                guasto(u"roll-file"_s, {},
                       u"vanno a ruolo %1 quote del %2, il file ne ha %3"_s.arg(aperte).arg(anno).arg(ruoli));
            continue;
        }
        selezionaMav(m_ufficio.sessione, {.anno = m_giorno.year(),
                                          .TipoPagamento = tipo.testo(0),
                                          .TipoPersonaProfessionisti = true,
                                          .TipoPersonaES = true,
                                          .TipoPersonaPraticanti = true,
                                          .IncludiSospesi = true,
                                          .IncludiCancellati = true});
        for (const Record &ordine : m_db.tutte(u"SELECT progressivo FROM tmpPreparazioneMav"_s))
            chieste[ordine.lungo(0)] << tipo.testo(0);
    }
    for (const Record &dovuta : m_db.tutte(
             u"SELECT progressivo, cd_tip_collegio, cd_matr, cd_tip_pagamento FROM quote_dovute d JOIN "
             "tb_tip_pagamento t USING (cd_tip_pagamento) WHERE cd_ann_comp = ? AND NOT fl_ruolo AND cd_matr > 0 AND "_s
                 + sqlResiduo + u" > 1"_s,
             anno))
        if (chieste[dovuta.lungo(0)] != QStringList{dovuta.testo(3)})
            guasto(u"order-file"_s, sigla(dovuta.intero(2), dovuta.testo(1)),
                   u"una quota di tipo %1 è nei file di tipo '%2'"_s.arg(dovuta.testo(3),
                                                                         chieste[dovuta.lungo(0)].join(u' ')));
}

// No receipt number twice in its sequence, but for what one person has paid at once.
void Controlli::ricevute()
{
    for (const Record &riga : m_db.tutte(
             u"SELECT cd_ann_comp, strftime('%Y', dt_versamento), COALESCE(cd_tip_versamento, ''), nr_ricevuta, "
             "MIN(cd_tip_collegio || cd_matr), MAX(cd_tip_collegio || cd_matr) FROM %1 "
             "WHERE nr_ricevuta > 0 GROUP BY 1, 2, 3, 4 "
             "HAVING COUNT(DISTINCT cd_tip_collegio || cd_matr || dt_versamento) > 1"_s.arg(Quote::sqlVersamenti)))
        guasto(u"receipt-twice"_s, {},
               u"la ricevuta %1 del %2/%3 è di %4 e di %5"_s.arg(riga.testo(3), riga.testo(0), riga.testo(1),
                                                                 riga.testo(4), riga.testo(5)));
}

// Whoever owes something that has fallen due is listed with that amount, and nobody else.
void Controlli::morosi()
{
    using Anno = std::pair<int, int>; // of a person
    for (const QString &classe : {u"C"_s, u"P"_s}) {
        // Dues added after a reminder stand on a row of their own. What was paid for one that isn't due yet settles
        // that one there, so that the rows together show more than is overdue, but never more than is open.
        std::set<Anno> suDueRighe;
        for (const Riga &riga : m_db.righe(u"SELECT cd_matr, cd_ann_comp FROM quote_dovute WHERE cd_tip_collegio = ? "
                                           "GROUP BY 1, 2 HAVING COUNT(DISTINCT COALESCE(stato, 0)) > 1"_s,
                                           classe))
            suDueRighe.insert({riga.intero(0), riga.intero(1)});
        std::map<Anno, std::pair<qint64, qint64>> attesi; // at least, at most
        for (const Persona *persona :
             m_ufficio.taccuino.tutte([&](const Persona &una) { return una.classe() == classe; }))
            for (const int anno : persona->anni()) {
                qint64 dovuta = 0, tutti = 0, pagato = 0;
                for (const Dovuta &una : persona->dovute)
                    if (una.anno == anno) {
                        tutti += una.centesimi - una.abbuonato;
                        dovuta += una.fino <= m_giorno ? una.centesimi - una.abbuonato : 0;
                    }
                for (const Pagamento &una : persona->pagamenti)
                    pagato += una.anno == anno ? una.centesimi : 0;
                if (tutti <= pagato || dovuta <= 0)
                    continue;
                const Anno suo{persona->chiave, anno};
                const qint64 scoperta = std::max<qint64>(dovuta - pagato, 0); // nothing for who has paid ahead
                attesi[suo] = {scoperta, suDueRighe.contains(suo) ? tutti - pagato : scoperta};
            }
        Quote::FiltriMorosi filtro;
        filtro.scelta.classe = classe;
        filtro.scelta.soloMorosi = true;
        const Condizione sql = Quote::sqlMorosi(m_ufficio.sessione, filtro);
        std::map<Anno, qint64> trovati;
        for (const Record &riga : m_db.tutte(sql.testo, sql.valori))
            trovati[{riga.intero(u"cd_matr"), riga.intero(u"anni")}] += riga.euro(u"Scoperto").centesimi();
        for (const auto &[suo, limiti] : attesi)
            trovati.try_emplace(suo, 0);
        for (const auto &[suo, centesimi] : trovati) {
            const auto [almeno, alPiu] = attesi[suo];
            if (const qint64 trovata = std::max<qint64>(centesimi, 0); trovata < almeno || trovata > alPiu)
                guasto(u"defaulters"_s, sigla(suo.first, classe),
                       u"deve oggi %1 centesimi per il %2, elencato con %3"_s.arg(almeno).arg(suo.second).arg(trovata));
        }
    }
}

} // namespace Anni
