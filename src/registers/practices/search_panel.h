/*
 * Holds the boxes by which a list of practices is narrowed and sorted. contenuto() yields them as
 * an element for the window and takes the search to run, and filtro() turns what they hold into a
 * Studi::Filtro. The boxes are made by the field initialisers, so they exist as soon as the object
 * does.
 */
#pragma once

#include "core/window.h"
#include "registers/practices/practices.h"
#include "ui/fields.h"

// The filters and the order of the list of practices.
class PannelloFiltri
{
public:
    // In a picker of companies the status filters are all ticked, and stay so.
    Elemento contenuto(Finestra &finestra, bool soloSocieta, const std::function<void()> &cerca);
    Studi::Filtro filtro() const;

private:
    CampoTesto *testo(const QString &nome, int dimensione);
    CampoSpunta *spunta(const QString &nome, const QString &testo);
    void svuota();
    void domandaCambiata();

    // Declared before the boxes because fields are initialised in order: the initialisers below
    // call testo() and spunta(), which couldn't add to a vector that isn't constructed yet.
    std::vector<Campo *> m_caselle; // what "Svuota filtro" clears
    CampoTesto *m_denominazione = testo(u"txtFiltro0"_s, 0);
    CampoTesto *m_localita = testo(u"txtFiltro1"_s, 0);
    CampoTesto *m_provincia = testo(u"txtFiltro2"_s, 2);
    CampoTesto *m_email = testo(u"txtFiltro3"_s, 0);
    CampoTesto *m_pec = testo(u"txtFiltro4"_s, 0);
    CampoSpunta *m_iso = spunta(u"chkISO"_s, u"Certificazione ISO 9001"_s);
    CampoSpunta *m_senzaCessati = spunta(u"chkNoCessati"_s, u"Escludi cessati"_s);
    CampoSpunta *m_senzaStp = spunta(u"chkNoSTP"_s, u"Solo Studi Associati"_s);
    CampoSpunta *m_domanda = conNome(u"chkSTP_dIscrizione"_s, new CampoSpunta(u"Domanda di iscrizione in corso"_s));
    // QMap iterates by key, thus CA, IS, SO, not in the order written here.
    QMap<QString, CampoSpunta *> m_stati{{u"IS"_s, spunta(u"chkSTP_IS"_s, u"Stato:  Iscritte"_s)},
                                         {u"SO"_s, spunta(u"chkSTP_SO"_s, u"Sospese"_s)},
                                         {u"CA"_s, spunta(u"chkSTP_CA"_s, u"Cancellate"_s)}};
    CampoTesto *m_anno = testo(u"txtFiltroAnno"_s, 4);
    CampoTesto *m_numero = testo(u"txtFiltroNrIscrizione"_s, 6);
    CampoOpzioni *m_ordine = conNome(u"optOrdinamento"_s, new CampoOpzioni({{u"Denominazione"_s, u"ds_descrizione"_s},
                                                                            {u"Località"_s, u"ds_localita"_s},
                                                                            {u"Nr. Iscrizione STP"_s, u"nr_sezione"_s},
                                                                            {u"Progressivo"_s, u"cd_gruppo"_s}},
                                                                           u"ds_descrizione"_s, Qt::Horizontal));
};
