#pragma once

#include "core/session.h"
#include "ui/lists.h"

// The members' continuing training (Formazione Professionale Continua), read from the file that the setting FpcDB names
// and data/schema/training.schema describes. Only DORVALIS and SOLVARIS get answers. What can't be answered is a
// Rifiuto.
class clsFPC
{
public:
    struct Periodo
    {
        QString descrizione;
        int primoAnno = 0;
        int ultimoAnno = 0;
        int regolamento = 0; // 0: any

        // As a pattern: a period's own constraint names its two years.
        QString nomeDelVincolo() const { return u".*%1.*%2.*"_s.arg(primoAnno).arg(ultimoAnno); }
    };
    struct Voce
    {
        QString descrizione;
        QString valore;
    };
    struct Professionista
    {
        QString nominativo;
        int cdMatr = 0;
    };

    explicit clsFPC(const Sessione &sessione); // refuses when the file is missing or is no training database

    // The periods up to that year's; training began with the first.
    std::vector<Periodo> CaricaPeriodi(int annoCorrente) const;
    // Those that concern who registered in that year, then his single years.
    std::vector<Periodo> periodiDi(int annoIscrizione, int annoCorrente) const;

    std::vector<VoceLista> GetRegolamenti() const;
    std::vector<VoceLista> GetVincoliGruppoPeriodi(int regolamento) const;
    std::vector<Voce> GetCreditiIscritto(const QString &codiceFiscale, const Periodo &periodo) const;
    std::vector<Voce> VerificaPosizioneFormativaSingoloProfessionista(const QString &codiceFiscale,
                                                                      const Periodo &periodo, int vincolo) const;
    std::vector<Professionista> ElencoProfessionistiNonInRegola(const Periodo &periodo, int vincolo) const;

private:
    std::vector<Record> conti(const Periodo &periodo, int vincolo, const Condizione &chi) const;
    Record conto(const QString &codiceFiscale, const Periodo &periodo, int vincolo) const;

    const QString m_ordine; // empty where the edition keeps no training
    std::unique_ptr<Database> m_db;
};
