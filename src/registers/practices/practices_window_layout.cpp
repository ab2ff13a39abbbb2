/*
 * Builds the contents of the tabs. Each method creates its fields, ties them to a column through
 * m_campi and returns an arrangement that the constructor places; revisore() is nested in
 * societa(). The column names matter beyond this layout, since controlla(), adatta() and apri()
 * look up fields or values by them. Parts meant for certain editions are created in all of them
 * and then hidden, so those lookups still find their fields.
 */
#include "registers/practices/practices_window.h"

#include "registers/other/hand_on_bar.h"

// The tabs of frmAssociati.

Elemento frmAssociati::etichette()
{
    // With the other box left alone, labels are at first for the practices only.
    m_perStudio->setChecked(true);
    // The bar works on m_elenco and calls back with row numbers, which prenotaEtichette() turns
    // into keys.
    return new BarraInoltro(*this, m_elenco,
                            {.file = u"StudiAssociati.xls"_s,
                             .esporta = Studi::esporta,
                             .prenota = [this](const QList<int> &righe) { prenotaEtichette(righe); },
                             .perEtichette = Fila{m_perStudio, m_perSoci}.widget()});
}

Elemento frmAssociati::anagrafica()
{
    auto *iso = m_campi.usa(u"certif_iso"_s, new CampoSpunta(u"Studio certificato ISO"_s), u"FldCertif_iso"_s);
    // Hidden, not left out: the field stays bound to its column. An explicit hide() also holds
    // when the window around it is shown later.
    if (!sessione().edizione.e({u"SOLVARIS"}))
        iso->hide();
    // mostraRiepilogo() joins all the representatives into one text, which can outgrow a line.
    m_legali->setWordWrap(true);
    return Quadro{
        {{u"Denominazione",
          Fila{testo(u"FldDs_descrizione", u"ds_descrizione"), etichetta(u"Progressivo"_s), m_codice}}},
        {{u"Data costituzione",
          data(u"FldDt_istituzione", u"dt_istituzione", u"Data di istituzione dello studio associato non corretta"_s)},
         {u"Data cessazione",
          data(u"FldDt_cessazione", u"dt_cessazione", u"Data di cessazione dello studio associato non corretta"_s)},
         {u"N° CCIAA", Fila{testo(u"FldDs_cciaa", u"ds_cciaa"), iso}}},
        {{u"Oggetto Professionale", testo(u"FldDs_oggetto_prof", u"ds_oggetto_prof")}},
        {{u"Legali Rappresentanti", m_legali}},
    };
}

Elemento frmAssociati::societa()
{
    m_ultimo->setWordWrap(true);
    return Gruppo{u"Società Tra Professionisti",
                  Colonna{Quadro{{{u"Stato", m_stato}, {u"Nr. Iscrizione", m_numero}, {u"Data Iscrizione", m_iscritta}},
                                 {{u"Ultimo evento", m_ultimo}}},
                          revisore()}};
}

Elemento frmAssociati::revisore()
{
    m_campi.usa(u"fl_revisore_legale"_s, m_revisore, u"FldChkRevisore"_s);
    Campo *numero = m_campi.crea(u"nr_revisore_legale"_s, u"FldNrRevisore"_s);
    CampoData *decreto = data(u"FldDtRevisore", u"dt_revisore_legale", u"Data del decreto non corretta"_s);
    // clicked comes only from the user, whereas toggled would also fire when a record is loaded.
    // Unticking empties number and date, so neither stays behind on a practice that is no auditor;
    // adatta() then locks or frees the two fields.
    quando(m_revisore, &QCheckBox::clicked, [this, numero, decreto] {
        if (!m_revisore->isChecked()) {
            numero->svuota();
            decreto->svuota();
        }
        adatta();
    });
    const Fila fila{m_revisore,       etichetta(u"Nr. Revisore"_s, numero->widget()),
                    numero->widget(), etichetta(u"Data Decreto M."_s, decreto),
                    decreto,          Spazio{}};
    // The row is made a widget of its own so that it can be hidden as a whole, labels included.
    // adatta() still reaches the two fields and the box inside it.
    QWidget *riquadro = conNome(u"fraRevisore"_s, fila.widget());
    if (!sessione().edizione.e({u"DORVALIS", u"MERIDANT"}))
        riquadro->hide();
    return riquadro;
}

Elemento frmAssociati::sede()
{
    // These three are kept in variables because avviso() needs them together, besides their places
    // in the layout.
    CampoTesto *cap = cifre(u"FldCd_cap", u"cd_cap");
    CampoTesto *comune = maiuscolo(u"FldDs_localita", u"ds_localita");
    CampoTesto *prov = provincia(u"FldCd_provincia", u"cd_provincia");
    // Widget names count from 0 while columns start without a number and go on from 2:
    // FldNr_Telefono1 holds nr_telefono2, FldNr_fax2 holds nr_fax3.
    return Gruppo{u"Sede Legale",
                  Quadro{
                      {{u"Indirizzo", maiuscolo(u"FldDs_indirizzo", u"ds_indirizzo")}, {u"Spedizione", spedizione()}},
                      {{u"Località", comune},
                       {u"C.A.P.", Fila{cap, etichetta(u"Prov."_s, prov), prov,
                                        avviso(u"pbUffWarning"_s, cap, comune, prov), Spazio{}}}},
                      {{u"Numeri Telefonici",
                        Fila{testo(u"FldNr_Telefono0", u"nr_telefono"), testo(u"FldNr_Telefono1", u"nr_telefono2"),
                             testo(u"FldNr_Telefono2", u"nr_telefono3"), Spazio{}}}},
                      {{u"Numeri di Fax", Fila{testo(u"FldNr_fax0", u"nr_fax"), testo(u"FldNr_fax1", u"nr_fax2"),
                                               testo(u"FldNr_fax2", u"nr_fax3"), Spazio{}}}},
                      {{u"Partita IVA", cifre(u"FldCd_iva", u"cd_iva")},
                       {u"Codice Fiscale", cifre(u"FldCd_fiscale", u"cd_fiscale")}},
                      {{u"Email", testo(u"FldEmail", u"ds_internet")}, {u"PEC", testo(u"FldPEC", u"ds_legalmail")}},
                      {{u"Sito Web", testo(u"FldSitoWeb", u"ds_sitoweb")}},
                  }};
}

Elemento frmAssociati::altriDati()
{
    // Typed as an amount in euros, unlike the free text of the policy; the space beside it below
    // keeps it from stretching across the tab.
    auto *massimale = m_campi.crea<CampoEuro>(u"nr_assicurazione_massimale"_s, u"FldNr_Massimale"_s);
    return Colonna{Gruppo{u"Note", m_campi.crea<CampoMemo>(u"ds_note"_s, u"FldDs_note"_s)},
                   Gruppo{u"Assicurazione Professionale",
                          Modulo{{u"Estremi della Polizza",
                                  m_campi.crea<CampoMemo>(u"ds_assicurazione"_s, u"FldDs_assicurazione"_s)},
                                 {u"Massimale", Fila{massimale, Spazio{}}}}}};
}
