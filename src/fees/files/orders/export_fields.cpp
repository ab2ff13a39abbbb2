/*
 * Builds the boxes of the export window, keeps them consistent with each other and copies them
 * into clsExportQuote. Both classes follow the same course: the constructor makes the boxes and
 * connects their signals, contenuto arranges them, mancante names a box still to be filled, and
 * leggi reads the choices. Lists and options carry codes, some of which leggi casts to enums, so
 * codes and enumerators have to agree. Neither class sets PathFileExport, without which
 * PreparaFile gives nothing.
 */
#include "fees/files/orders/export_fields.h"

namespace Quote {

namespace {

// proposta is a place in the list and not a code: 1 chooses the second entry.
CampoLista *lista(const QString &nome, const std::vector<VoceLista> &voci, int proposta = 0)
{
    CampoLista *nuova = conNome(nome, nuovaLista(voci));
    nuova->setCurrentIndex(proposta);
    return nuova;
}

// The fixed entries stay in front, so place 0 remains the one that means any. The query must give
// the text in its first column and the code in its second.
std::vector<VoceLista> conCodici(std::vector<VoceLista> voci, Database &db, const QString &sql)
{
    for (const Riga &riga : db.righe(sql))
        voci.push_back({riga.testo(0), riga.testo(1)});
    return voci;
}

std::vector<VoceLista> rate()
{
    // Negative codes keep the three special choices apart from the real numbers, which start at 0,
    // shown as "Rata 00".
    std::vector<VoceLista> voci{{u"(tutte)"_s, int(clsExportQuote::Tutte)},
                                {u"(suddivise)"_s, int(clsExportQuote::Suddivise)},
                                {u"(vuoto)"_s, int(clsExportQuote::SenzaNumero)}};
    for (int rata = 0; rata < 100; ++rata)
        voci.push_back({u"Rata %1"_s.arg(rata, 2, 10, QChar(u'0')), rata});
    return voci;
}

// Their codes are their places, and the first one is chosen.
CampoOpzioni *opzioni(const QString &nome, const QStringList &testi)
{
    std::vector<std::pair<QString, QString>> scelte;
    for (const QString &testo : testi)
        scelte.emplace_back(testo, QString::number(scelte.size()));
    return conNome(nome, new CampoOpzioni(scelte, u"0"_s));
}

CampoTesto *codice(const QString &nome, int caratteri, const QString &ammessi)
{
    auto *campo = conNome(nome, new CampoTesto(caratteri));
    // The star lets the box be empty or shorter than its width, such as two digits in a box of
    // five.
    campo->accetta(ammessi + u'*');
    return campo;
}

} // namespace

CampiSelezioneExport::CampiSelezioneExport(Finestra &finestra)
{
    const auto pagamenti = conCodici({{u"(qualsiasi tipo di pagamento)"_s, QString()}}, finestra.db(),
                                     u"SELECT ds_tip_pagamento, cd_tip_pagamento FROM tb_tip_pagamento"_s);
    // The two entries that are not in the table need different codes: empty for any channel, the
    // word Null for none.
    const auto versamenti =
        conCodici({{u"(qualsiasi tipo di versamento)"_s, QString()}, {u"(non specificato)"_s, u"Null"_s}},
                  finestra.db(), u"SELECT ds_tip_versamento, cd_tip_versamento FROM tb_tip_versamento"_s);
    m_tipoQuota =
        lista(u"cmbTipoQuota"_s, {{u"Tutti"_s, u"T"_s}, {u"Principale"_s, u"P"_s}, {u"Supplettivo"_s, u"S"_s}});
    // The last argument is the place of MAV in the list, while its code is 2.
    m_tracciato = lista(u"cmbTracciato"_s,
                        {{u"CO.RI.T - tracciato input ridotto"_s, int(TracciatoExport::Corit)},
                         {u"MAV - Disposizioni di incasso crediti"_s, int(TracciatoExport::Mav)}},
                        1);
    m_indirizzo =
        lista(u"cmbIndirizzo"_s, {{u"Invio corrispondenza + altri rec."_s, 0}, {u"Cartella esattoriale"_s, 1}});
    m_pagamento = lista(u"cmbPagamento0"_s, pagamenti);
    m_pagamentoAnagrafica = lista(u"cmbPagamento2"_s, pagamenti);
    m_versamento = lista(u"cmbVersamento0"_s, versamenti);
    m_rata = lista(u"cmbRata"_s, rate());
    m_rata->setToolTip(u"(tutte): un solo MAV per persona, con tutte le rate\n"
                       "(suddivise): un MAV per ogni rata\n"
                       "(vuoto): solo le quote senza numero di rata"_s);
    // In the order of Insoluti, because leggi casts the place to that enum.
    m_insoluti = opzioni(u"optInsoluti"_s, {u"Solo le quote specificate"_s, u"Aggiungi gli insoluti precedenti"_s,
                                            u"Aggiungi gli insoluti dell'anno di competenza"_s});
    m_anno->impostaIntero(finestra.dialogo().oggi().year());
    m_professionisti->setChecked(true);
    // Named after all four boxes, since mancante returns this one for the whole group.
    m_professionisti->setAccessibleName(u"Professionisti, Elenco Speciale, Praticanti o STP"_s);
    // Connected once the boxes are made, as adatta uses them. It need not run now: MAV and the
    // first option are chosen, which is the state with everything enabled.
    finestra.quando(m_tracciato, &QComboBox::currentIndexChanged, [this] { adatta(); });
    finestra.quando(m_insoluti, &CampoOpzioni::cambiata, [this] { adatta(); });
    finestra.quandoLascia(m_minimo, [this] {
        if (m_minimo->errato())
            m_minimo->setText(u"0"_s);
    });
}

Elemento CampiSelezioneExport::contenuto() const
{
    // The letters after & are keyboard shortcuts and should differ within the window: A, Q, T, M
    // and P are taken here.
    const Fila dati{Modulo{{u"&Anno di competenza", m_anno},
                           {u"Tipo &Quota", Fila{m_tipoQuota, etichetta(u"Rata"_s, m_rata), m_rata}},
                           {u"&Tracciato file", m_tracciato},
                           {u"Indirizzo &Mav", m_indirizzo}},
                    Modulo{{u"Selezionare le Quote con questo tipo di pagamento", m_pagamento},
                           {u"Selezionare le Anagrafiche con questo tipo di pagamento", m_pagamentoAnagrafica},
                           {u"Selezionare le Quote con questo tipo di versamento", m_versamento},
                           {u"Descrizione da inserire in ogni ruolo-mav", m_note}}};
    const Colonna debitori{
        Fila{m_professionisti, m_elenco, m_praticanti, m_societa, Spazio{}},
        Fila{m_iscrittiAnno, m_sospesi, m_cancellati, Spazio{}},
        Modulo{{u"Importo minimo per creare il ruolo-mav (inserire 0 per qualsiasi valore)", m_minimo},
               {u"Data di scadenza di questo M.Av (lasciare vuoto per utilizzare quanto stabilito nella quota)",
                m_scadenza}}};
    return Gruppo{u"&Parametri per la preparazione dei dati",
                  Colonna{dati, Fila{debitori, Gruppo{u"Insoluti (solo per M.Av.)", m_insoluti}}}};
}

void CampiSelezioneExport::adatta() const
{
    // Resets these MAV choices so that they do not stay in force in disabled boxes. It has to come
    // before soloSpecificate is read: with unpaid dues still chosen, the filters below would stay
    // disabled although the roll needs them.
    if (!mav()) {
        m_insoluti->imposta(u"0"_s);
        m_societa->setChecked(false);
        m_praticanti->setChecked(false);
        m_minimo->clear();
    }
    for (QWidget *soloMav :
         std::initializer_list<QWidget *>{m_societa, m_praticanti, m_insoluti, m_indirizzo, m_minimo})
        soloMav->setEnabled(mav());
    // Who is asked for unpaid dues, too, is asked for all of them.
    const bool soloSpecificate = m_insoluti->valore() == u"0"_s;
    // Disabling keeps the choice, so leggi still reads it and it is there again when the first
    // option comes back.
    for (QWidget *dellaQuota : std::initializer_list<QWidget *>{m_tipoQuota, m_rata, m_pagamento, m_versamento})
        dellaQuota->setEnabled(soloSpecificate);
}

// Copies without checking, and reads disabled boxes like the others; the year and the people are
// checked by mancante.
void CampiSelezioneExport::leggi(clsExportQuote &scelte) const
{
    scelte.tracciato = TracciatoExport(m_tracciato->codice().toInt());
    scelte.note = m_note->testo();
    scelte.anno = m_anno->intero();
    scelte.TipoQuota = m_tipoQuota->codice().toString();
    scelte.TipoPagamento = m_pagamento->codice().toString();
    scelte.TipoVersamento = m_versamento->codice().toString();
    scelte.NumeroRata = m_rata->codice().toInt();
    scelte.insoluti = Insoluti(m_insoluti->valore().toInt());
    // Text that is no amount counts as zero, as does the box that adatta has cleared.
    scelte.ImportoMinimo = Euro::daTesto(m_minimo->text()).value_or(Euro());
    scelte.TipoPersonaProfessionisti = m_professionisti->isChecked();
    scelte.TipoPersonaES = m_elenco->isChecked();
    scelte.TipoPersonaPraticanti = m_praticanti->isChecked();
    scelte.TipoPersonaSTP = m_societa->isChecked();
    scelte.TipoPagamentoAnag = m_pagamentoAnagrafica->codice().toString();
    scelte.IncludiIscrittiAnno = m_iscrittiAnno->isChecked();
    scelte.IncludiSospesi = m_sospesi->isChecked();
    scelte.IncludiCancellati = m_cancellati->isChecked();
    scelte.DataScadenza = dataDaTesto(m_scadenza->text());
    scelte.TipoIndirizzo = m_indirizzo->codice().toInt();
}

QWidget *CampiSelezioneExport::mancante() const
{
    if (m_anno->intero() == 0)
        return m_anno;
    const std::array persone{m_professionisti, m_elenco, m_praticanti, m_societa};
    // A roll passes without a tick because its query is fixed to class C, while a MAV export gives
    // nothing when classi is empty.
    return mav() && std::ranges::none_of(persone, &QCheckBox::isChecked) ? m_professionisti : nullptr;
}

CampiMav::CampiMav(Finestra &finestra)
    : m_abi(codice(u"mskABI"_s, 5, u"[0-9]"_s)),
      m_cab(codice(u"mskCAB"_s, 5, u"[0-9]"_s)),
      m_sia(conNome(u"mskCodiceAzienda"_s, new CampoTesto(5))),
      m_stato(lista(u"cmbStato"_s, {{u"IT"_s, u"IT"_s}, {u"SM"_s, u"SM"_s}})),
      m_controllo(codice(u"mskCheck"_s, 2, u"[0-9]"_s)),
      m_cin(conNome(u"mskCIN"_s, new CampoTesto(1))),
      m_conto(conNome(u"txtConto"_s, new CampoTesto(12)))
{
    const QString chiede = u"Il cliente chiede alla banca di "_s;
    m_bollettino = lista(u"cmbTipoBollettino"_s,
                         {{chiede + u"comportarsi secondo accordi bilaterali predefiniti"_s, 0},
                          {chiede + u"emettere un bollettino MAV standard postale"_s, 1},
                          {chiede + u"emettere un bollettino MAV valido solo per il circuito bancario"_s, 2}},
                         1);
    // The five places follow the order of DescrizioneDebito, on which descrizione relies; a new
    // option has to enter both at the same place.
    m_record59 = opzioni(u"optRecord59"_s,
                         {u"Utilizza il record 50 (standard)"_s, u"Utilizza il record 59 (40 righe da 55 caratteri)"_s,
                          u"Utilizza il record 59 per Email"_s, u"Utilizza il record 59 per PEC"_s,
                          u"Utilizza il record 59 per dettaglio E/C"_s});
    m_scegliTesto = finestra.pulsante(u"cmdTestoRecord59"_s, u"File di testo da utilizzare"_s,
                                      [this, &finestra] { scegliTesto(finestra.sessione()); });
    m_scegliTesto->setEnabled(false);
    m_testo59->soloLettura(true);
    m_stato->setMinimumContentsLength(2);
    m_sia->soloMaiuscole();
    m_cin->soloMaiuscole();
    for (CampoTesto *necessario : {m_abi, m_cab, m_sia})
        necessario->segnaObbligatorio(true);
    finestra.quando(m_record59, &CampoOpzioni::cambiata,
                    [this] { m_scegliTesto->setEnabled(descrizione() == DescrizioneDebito::DaFile); });
    // A description made from the college record fills all 96 characters with its padding, so the
    // count starts at 0 and rises as some are deleted.
    const auto conta = [this] {
        m_rimasti->setText(u"caratteri rimasti %1"_s.arg(m_creditore->maxLength() - m_creditore->text().size()));
    };
    finestra.quando(m_creditore, &QLineEdit::textChanged, conta);
    m_creditore->setText(descrizioneCreditore(finestra.db()));
    // Keeps the name in view instead of the end of the padded address.
    m_creditore->setCursorPosition(0);
    // Needed besides the signal, which QLineEdit does not send when the text stays the same:
    // without a college record the box stays empty, and the label would too.
    conta();
}

Elemento CampiMav::contenuto() const
{
    const auto voce = [](const QString &testo, QWidget *campo) { return Fila{etichetta(testo, campo), campo}; };
    const Colonna conto{
        Fila{voce(u"Sigla"_s, m_stato), voce(u"Check"_s, m_controllo), voce(u"CIN"_s, m_cin), voce(u"ABI"_s, m_abi),
             voce(u"CAB"_s, m_cab), Spazio{}},
        Fila{voce(u"Codice conto da accreditare (facoltativo)"_s, m_conto), voce(u"Codice SIA"_s, m_sia), Spazio{}},
        Modulo{{u"Tipo bollettino", m_bollettino}},
        Fila{etichetta(u"Descrizione del creditore (max 96 caratteri)"_s, m_creditore), Spazio{}, m_rimasti},
        m_creditore,
        Spazio{}};
    const Gruppo debito{u"Descrizione del debito (MAV)", Colonna{m_record59, Fila{m_scegliTesto, m_testo59}}};
    return Gruppo{u"Parametri aggiuntivi per esportazione MAV", Fila{conto, debito}};
}

void CampiMav::scegliTesto(const Sessione &sessione) const
{
    // Starts from the file chosen last, or else from the database folder. A cancelled dialog gives
    // an empty name, which leaves the earlier choice in place.
    const QString partenza = m_testo59->testo().isEmpty() ? sessione.cartelle.database : m_testo59->testo();
    if (const QString scelto = sessione.dialogo.apriFile(titoloFileExport, partenza, filtroFileExport);
        !scelto.isEmpty())
        m_testo59->imposta(QDir::toNativeSeparators(scelto));
}

void CampiMav::leggi(clsExportQuote &scelte) const
{
    scelte.UsaMavRecord59 = descrizione();
    if (scelte.UsaMavRecord59 == DescrizioneDebito::DaFile) {
        scelte.FileTestoRecord59 = m_testo59->testo();
        // isFile is false for a missing file, and also for an empty path or a folder.
        esigi(QFileInfo(scelte.FileTestoRecord59).isFile(), u"Il testo per il record 59 non è stato specificato"_s,
              m_scegliTesto, Icona::Avviso);
    }
    scelte.TipoBollettino = m_bollettino->codice().toInt();
    // Read whole with text(): the address begins at the 49th character, so the blanks after the
    // name count.
    scelte.DescrCreditore = m_creditore->text();
    scelte.CodiceAzienda = m_sia->testo();
    scelte.SiglaStato = m_stato->codice().toString();
    scelte.CheckDigit = m_controllo->testo();
    scelte.Cin = m_cin->testo();
    scelte.ABI = m_abi->testo();
    scelte.CAB = m_cab->testo();
    scelte.Conto = m_conto->testo();
}

QWidget *CampiMav::mancante() const
{
    // Only emptiness counts, so a code of three digits passes. The chosen layout is not looked at
    // here, though only the MAV export needs these three.
    for (CampoTesto *necessario : {m_abi, m_cab, m_sia}) {
        if (necessario->testo().isEmpty())
            return necessario;
    }
    return nullptr;
}

} // namespace Quote
