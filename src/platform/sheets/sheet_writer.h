#pragma once

#include "platform/values/format.h"
#include "platform/values/long_work.h"

struct lxw_workbook;
struct lxw_worksheet;
struct lxw_format;

struct ColonnaFoglio
{
    QString titolo;
    Formato formato = Formato::Testo;
    int larghezza = 0; // in characters; 0 fits what the column holds
    bool nascosta = false;
    bool aCapo = false; // long texts wrap
};

struct CellaFoglio
{
    QVariant valore;
    std::optional<Formato> formato = {}; // other than its column's
    bool grassetto = false;
    bool corsivo = false;
};

// Writes a workbook, .xlsx or .xls as its name says. The user can stop a long one; it replaces the older file only once
// it is whole:
//
//   ScrittoreFogli fogli(percorso);
//   fogli.foglio(u"Elenco"_s, {{u"Nome"_s}, {u"Importo"_s, Formato::Euro}});
//   fogli.riga({u"ROSSI ANNA"_s, Euro::daCentesimi(12000)});
//   fogli.concludi();
class ScrittoreFogli
{
public:
    explicit ScrittoreFogli(const QString &percorso, const QString &carattere = u"Calibri"_s, double corpo = 11);
    ScrittoreFogli(const ScrittoreFogli &) = delete;
    ~ScrittoreFogli();

    void foglio(const QString &nome, std::vector<ColonnaFoglio> colonne);
    // Values as the database keeps them; what does not fit its column's format is written as text.
    void riga(const QVariantList &valori);
    // A row whose cells have a look of their own: a marked name, a summary below the list. Without cells it is empty.
    void rigaLibera(const std::vector<CellaFoglio> &celle);
    void impostaAltezzaRighe(double punti); // of this sheet, before its rows: wrapped texts then don't stretch them
    void concludi();

private:
    void nuovaRiga();
    void cella(quint16 colonna, const CellaFoglio &cella);
    bool scriviValore(quint16 colonna, const QVariant &valore, Formato formato, lxw_format *aspetto);
    lxw_format *aspetto(Formato formato, const CellaFoglio &cella, bool aCapo);
    void chiudiFoglio();

    const QString m_percorso;
    const bool m_vecchio; // .xls
    const QByteArray m_carattere;
    const double m_corpo;
    QTemporaryDir m_cartella;
    lxw_workbook *m_libro;
    lxw_worksheet *m_foglio = nullptr;
    std::map<std::tuple<Formato, bool, bool, bool>, lxw_format *> m_aspetti;
    std::vector<ColonnaFoglio> m_colonne;
    std::vector<qsizetype> m_lunghezze; // of the longest line in each column
    quint32 m_riga = 0;
    std::optional<LavoroLungo> m_lavoro{std::in_place, u"Scrittura del foglio ..."_s}; // until it is concluded
};
