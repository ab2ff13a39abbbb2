/*
 * Declares two sets of input boxes that fill different members of one clsExportQuote: the first
 * says mainly which dues and people, the second adds what only a MAV export needs. Boxes with an
 * initialiser here exist before the constructor body runs; the constructors make the others, among
 * them those that need lists, codes or the window.
 */
#pragma once

#include "core/window.h"
#include "fees/common/fee_fields.h"
#include "fees/files/orders/dues_export.h"

// The two groups of boxes of frmQuoteExport.
namespace Quote {

// What is to be collected, and from whom.
class CampiSelezioneExport
{
public:
    // The connected signals keep the address of this object, so it must not be moved, or end,
    // while the boxes can still send them.
    explicit CampiSelezioneExport(Finestra &finestra);
    Elemento contenuto() const;
    void leggi(clsExportQuote &scelte) const;
    QWidget *mancante() const; // the first box that has to be filled and is not
    bool mav() const { return m_tracciato->codice() == int(TracciatoExport::Mav); }

private:
    // Runs at each change of layout or of the option for unpaid dues. It can be const because it
    // changes the boxes and not the pointers.
    void adatta() const;

    CampoCifre *m_anno = new CampoCifre(u"mskAnno"_s);
    CampoLista *m_tipoQuota;
    CampoLista *m_tracciato;
    CampoLista *m_indirizzo;
    CampoLista *m_pagamento;
    CampoLista *m_pagamentoAnagrafica;
    CampoLista *m_versamento;
    CampoLista *m_rata;
    CampoOpzioni *m_insoluti;
    // 40 characters fit the note of the CO.RI.T record, which has room for 80.
    CampoTesto *m_note = conNome(u"txtNote"_s, new CampoTesto(40));
    CampoSpunta *m_professionisti = conNome(u"chkPersone0"_s, new CampoSpunta(u"Professionisti"_s));
    CampoSpunta *m_societa = conNome(u"chkPersone1"_s, new CampoSpunta(u"STP"_s));
    CampoSpunta *m_praticanti = conNome(u"chkPersone2"_s, new CampoSpunta(u"Praticanti"_s));
    CampoSpunta *m_elenco = conNome(u"chkPersone3"_s, new CampoSpunta(u"Elenco Speciale"_s));
    CampoSpunta *m_iscrittiAnno = conNome(u"chkIscrittiAnno"_s, new CampoSpunta(u"Includi Iscritti dell'anno"_s));
    CampoSpunta *m_sospesi = conNome(u"chkSospesi"_s, new CampoSpunta(u"Includi Sospesi"_s));
    CampoSpunta *m_cancellati = conNome(u"chkCancellati"_s, new CampoSpunta(u"Includi Cancellati"_s));
    CampoImporto *m_minimo = new CampoImporto(u"txtImportoMinimo"_s);
    CampoData *m_scadenza = nuovaData(u"txtDataScadenzaMav"_s);
};

// The creditor's account, and what the bulletins say.
class CampiMav
{
public:
    explicit CampiMav(Finestra &finestra);
    Elemento contenuto() const;
    void leggi(clsExportQuote &scelte) const;
    QWidget *mancante() const;

private:
    void scegliTesto(const Sessione &sessione) const;
    // Works because the options are coded by place, from 0, in the order of the enum.
    DescrizioneDebito descrizione() const { return DescrizioneDebito(m_record59->valore().toInt()); }

    CampoTesto *m_abi;
    CampoTesto *m_cab;
    CampoTesto *m_sia;
    CampoLista *m_stato;
    CampoTesto *m_controllo;
    CampoTesto *m_cin;
    CampoTesto *m_conto;
    CampoLista *m_bollettino;
    CampoOpzioni *m_record59;
    QPushButton *m_scegliTesto;
    // Twice the 48 characters that descrizioneCreditore gives to the name and to the address.
    CampoTesto *m_creditore = conNome(u"txtCreditore"_s, new CampoTesto(96));
    QLabel *m_rimasti = conNome(u"lblRimasti"_s, new Scritta);
    CampoTesto *m_testo59 = conNome(u"lblTesto59"_s, new CampoTesto);
};

// The dialog that both files of the window are chosen with.
inline const QString titoloFileExport = u"Impostazione file di esportazione"_s;
inline const QString filtroFileExport = u"File di testo (*.txt)"_s;

} // namespace Quote
