/*
 * Prepares suspensions for the year's rows: sospensioniDiSocieta rebuilds those of a company from
 * its events, and PeriodiSospensione clips suspensions to the year and joins those that overlap.
 */
#include "national/tax_registry/suspension_periods.h"

using namespace AnagrafeTributaria;

std::vector<Periodo> AnagrafeTributaria::PeriodiSospensione(const std::vector<Disciplina::Periodo> &sospensioni,
                                                            int anno, const QString &nome, const Avviso &avvisa)
{
    const QDate inizio(anno, 1, 1);
    const QDate fine(anno, 12, 31);
    std::vector<Periodo> periodi;
    for (const Disciplina::Periodo &sospensione : sospensioni) {
        // Only warns: the null date then loses in max, so the suspension counts from 1 January.
        if (!sospensione.dal.isValid())
            avvisa(u"Attenzione, data di decorrenza non inserita per la sospensione di %1!"_s.arg(nome));
        const Periodo dentro{std::max(sospensione.dal, inizio),
                             sospensione.al().isValid() ? std::min(sospensione.al(), fine) : fine};
        if (dentro.dal > fine || dentro.al < inizio)
            continue;
        // Joining relies on the order by beginning. After a period up to 10 February, one from 5
        // February to 1 March extends it to 1 March, while one from 11 February stays apart. With
        // five periods held, a further one is only reported.
        if (periodi.size() == 5)
            avvisa(u"Attenzione, numero di sospensioni maggiore di 5 per l'anagrafica "_s + nome);
        else if (!periodi.empty() && dentro.dal <= periodi.back().al)
            periodi.back().al = std::max(periodi.back().al, dentro.al);
        else
            periodi.push_back(dentro);
        // No later suspension can add a day to the year. periodi holds at least one entry here.
        if (periodi.back().al == fine)
            break;
    }
    return periodi;
}

std::vector<Disciplina::Periodo> AnagrafeTributaria::sospensioniDiSocieta(const std::vector<Record> &eventi)
{
    std::vector<Disciplina::Periodo> periodi;
    bool aperta = false;
    for (const Record &evento : eventi) {
        const QString tipo = evento.testo(u"cd_evento");
        if (tipo == u"SO") {
            periodi.push_back({.dal = evento.data(u"dt_evento"), .fine = evento.data(u"dt_fine_sosp")});
            aperta = true;
        } else if (tipo == u"TS") {
            // A TS with no open SO gets a period of its own without a beginning, which
            // PeriodiSospensione warns about.
            if (!std::exchange(aperta, false))
                periodi.emplace_back();
            periodi.back().ripresa = evento.data(u"dt_evento");
        }
    }
    return periodi;
}
