#pragma once

#include "core/session.h"
#include "platform/values/euro.h"
#include "registers/lists/choosers.h"
#include "ui/lists.h"

namespace Quote {

struct ParametriCNC
{
    enum Registro { AlboEdElenco, SoloAlbo, SoloElenco };
    enum Posizione { Tutti, Iscritti, Sospesi, Cancellati, IscrittiESospesi };
    enum Posta { Qualsiasi = -1, ConEmail, SenzaEmail, ConPec, SenzaPec, ConEmailOPec, SenzaEmailEPec };

    QString CodiceEnte; // five digits
    QString Anno; // of the roll
    QString Ruolo; // one of that year, by its code in ruoli(); empty is all
    QString NumeroConvenzione;
    QString percorso; // a folder
    QString TipoPagamento = u"3"_s;
    Registro AlbooElenco = AlboEdElenco;
    Posizione Status = Tutti;
    Posta EmailPec = Qualsiasi;
    bool SoloDaVersare = false;
    bool EsportaLocalita = false;
    bool EsportaCausale = false;
    QString DescrizioneTributo;
    QString CodiceTributoSpese;
    Euro ImportoSpese;
};

// The members' roll dues as a file for the consortium of the tax collectors. It only reads.
class clsExportCNC
{
public:
    // The code of a municipality that the table lacks, as the user chooses it; empty when he doesn't.
    using ChiediComune = std::function<QString(const ComuneCercato &, int cdMatr)>;

    clsExportCNC(const Sessione &sessione, ChiediComune chiedi) : m_sessione(sessione), m_chiedi(std::move(chiedi)) { }

    // The rolls, by type and month, that the dues of this selection are on.
    std::vector<VoceLista> ruoli(ParametriCNC parametri) const;
    int ContaRuoli(const ParametriCNC &parametri) const; // whatever their e-mail
    static QString percorsoFile(const ParametriCNC &parametri);
    // Returns the path of the file; none is written, and the path is empty, when there is no due.
    QString Esporta(const ParametriCNC &parametri);

    std::function<void(int NumRiga, int NumTotale)> ScrittaUnaRiga; // members so far, dues in all

private:
    QString codiceComune(const Record &ruolo);

    const Sessione &m_sessione;
    const ChiediComune m_chiedi;
    // What was chosen by hand is not asked again.
    std::map<std::pair<QString, QString>, QString> m_scelti; // by postcode and name
    std::pair<int, QString> m_ultimoScelto; // the member and his code
};

} // namespace Quote
