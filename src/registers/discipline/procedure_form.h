#pragma once

#include "core/editor.h"

namespace Procedimenti {

inline const Comandi comandi{.inserisci = {u"cmdNuovo"_s, u"Nuo&vo"_s},
                             .modifica = {u"cmdModifica"_s, u"&Modifica"_s},
                             .elimina = {u"cmdElimina"_s, u"&Elimina"_s},
                             .conferma = {u"cmdOkAnnulla1"_s, u"&Conferma"_s},
                             .annulla = {u"cmdOkAnnulla0"_s, u"&Annulla"_s}};

// The key of the member whom the user picks; 0 when he gives up.
int scegliIscritto(Finestra &finestra, bool elencoSpeciale);
// The Delete key, anywhere inside that control.
void quandoCancella(Finestra &finestra, QWidget *controllo, const std::function<void()> &azione);

// The boxes of one procedure. The subject and the complainant are shown by name and kept by key, outside the table's
// own fields.
class Dettaglio
{
public:
    Dettaglio(Finestra &finestra, Maschera &maschera, CampiTabella &campi);

    Elemento modulo();
    void caricaTipi();
    void mostra(const std::optional<Record> &procedimento);
    void fissaSoggetto(int cdMatr); // what is saved from now on is his
    void perMorosi(int quanti); // in place of a subject; there is no complainant
    void adatta();
    void controlla();
    void chiediConferma();

    QVariantMap persone() const;
    QVariantMap personeCambiate() const;

private:
    Elemento rigaSoggetto();
    Elemento rigaCommittente();
    Elemento date();
    CampoData *data(const QString &colonna) const { return m_campi.campo<CampoData>(colonna); }
    bool committenteIscritto() const { return m_chiCommette->valore() == u"C"_s; }
    void impostaSoggetto(int cdMatr);
    void impostaCommittente(int cdMatr);
    void controllaPubblicazione();

    Finestra &m_finestra;
    Maschera &m_maschera;
    CampiTabella &m_campi;
    CampoTesto *m_soggetto = conNome(u"txtProfessionista"_s, new CampoTesto);
    CampoTesto *m_committente = conNome(u"txtCommittente"_s, new CampoTesto);
    CampoOpzioni *m_chiCommette;
    CampoLista *m_tipo;
    CampoLista *m_misura;
    QPushButton *m_scegliSoggetto = nullptr;
    QPushButton *m_scegliCommittente = nullptr;
    int m_cdMatr = 0;
    int m_cdMatrCommittente = 0;
    bool m_soggettoFisso = false;
    bool m_morosi = false;
    QVariantMap m_mostrate;
};

} // namespace Procedimenti
