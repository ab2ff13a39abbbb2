#pragma once

#include "platform/values/format.h"

struct lxw_workbook;
struct lxw_worksheet;
struct lxw_format;

struct ColonnaFoglio
{
    QString titolo;
    Formato formato = Formato::Testo;
    int larghezza = 0; // in characters; 0 takes what heading and format need
};

// Writes a workbook, .xlsx or .xls as its name says. It replaces the older file only once it is whole:
//
//   ScrittoreFogli fogli(percorso);
//   fogli.foglio(u"Elenco"_s, {{u"Nome"_s}, {u"Importo"_s, Formato::Euro}});
//   fogli.riga({u"ROSSI ANNA"_s, Euro::daCentesimi(12000)});
//   fogli.concludi();
class ScrittoreFogli
{
public:
    explicit ScrittoreFogli(const QString &percorso);
    ScrittoreFogli(const ScrittoreFogli &) = delete;
    ~ScrittoreFogli();

    void foglio(const QString &nome, std::vector<ColonnaFoglio> colonne);
    // Values as the database keeps them; what does not fit its column's format is written as text.
    void riga(const QVariantList &valori);
    void concludi();

private:
    void cella(quint16 colonna, const QVariant &valore, Formato formato);
    void scriviTesto(quint16 colonna, const QString &testo, lxw_format *aspetto = nullptr);

    const QString m_percorso;
    const bool m_vecchio; // .xls
    QTemporaryDir m_cartella;
    lxw_workbook *m_libro;
    lxw_worksheet *m_foglio = nullptr;
    std::map<Formato, lxw_format *> m_aspetti;
    lxw_format *m_titolo;
    std::vector<ColonnaFoglio> m_colonne;
    quint32 m_riga = 0;
};
