/*
 * Shows the window for the less common search criteria and turns what is chosen into an
 * AltriCriteri, whose condition becomes the window's result. The four builder methods create the
 * widgets and fill the pointers that the other methods use, so they must run before azzera(),
 * seguiLeggi() or criteri(). Along the way they record in m_uguali and m_veri which widget belongs
 * to which column, and criteri() later walks those two lists. Signals keep dependent widgets in
 * step: a law enables its dates, and the kind of study or course reloads its list.
 */
#include "core/window.h"
#include "registers/common/codes/code_lists.h"
#include "registers/common/codes/courses.h"
#include "registers/common/codes/fund_states.h"
#include "registers/members/search/criteria_more.h"
#include "ui/lists.h"

#include <QButtonGroup>

namespace {

// A list whose choice must be the value of a column.
struct Elenco
{
    // nome is given to the widget, while colonna goes into the query as written and so includes
    // its table.
    QString nome;
    const char16_t *etichetta;
    QString sql; // text and code
    QString colonna;
};

// Shared by three lists that offer the same countries but compare them with different columns.
const QString nazioni = u"SELECT ds_nazione, cd_nazione FROM tb_nazioni WHERE cd_nazione <> 0 ORDER BY ds_nazione"_s;

// altriDati() picks these by position, from 0 to 7, so inserting or moving a row changes which
// list appears at each place in the window. Code 0 is left out of the queries that have codes,
// since lista() adds its own blank entry for no choice. The last query has no separate code: the
// text is itself what ragioniere.comprensorio holds.
const std::array elenchi{
    Elenco{u"ccriterio2"_s, u"Altri Albi", u"SELECT ds_albo, albo FROM altri_albi WHERE albo <> 0 ORDER BY ds_albo"_s,
           u"ragioniere.cd_ordine1"_s},
    Elenco{u"ccriterio3"_s, u"Tribunale", Elenchi::tribunali, u"ragioniere.codice_trib"_s},
    Elenco{u"ccriterio4"_s, u"Stato Civile",
           u"SELECT ds_stato_civ, cd_stato_civ FROM tb_stato_civile WHERE cd_stato_civ <> 0"_s,
           u"ragioniere.cd_stato_civ"_s},
    Elenco{u"ccriterio5"_s, u"Nazionalità", nazioni, u"ragioniere.cd_nazio"_s},
    Elenco{u"ccriterio8"_s, u"Corrisp. di Studi Esteri", nazioni, u"ragioniere.cd_naz_di_corr"_s},
    Elenco{u"ccriterio9"_s, u"Corrispondenti con Studi Esteri", nazioni, u"ragioniere.cd_naz_con_corr"_s},
    Elenco{u"ccriterio10"_s, u"Lingue Conosciute",
           u"SELECT lingua, cd_lingua FROM tb_lingue WHERE cd_lingua <> 0 ORDER BY lingua"_s,
           u"lingue_rag.cd_lingua"_s},
    Elenco{u"ccriterio0"_s, u"Comprensorio",
           u"SELECT DISTINCT comprensorio FROM ragioniere WHERE comprensorio <> '' ORDER BY comprensorio"_s,
           u"ragioniere.comprensorio"_s},
};

// A box whose column must be true.
struct Spunta
{
    QString nome;
    const char16_t *testo;
    // A bare column of ragioniere, unlike the one in Elenco: AltriCriteri::condizione() adds the
    // table and treats the name as an identifier.
    QString colonna;
};

using Spunte = std::vector<Spunta>;

const Spunte spunteAltriDati{
    {u"sscAttoNotorio"_s, u"Atto Notorio", u"atto_notorio"_s},
    {u"sscIscrCameraArbitrale"_s, u"Iscr. Camera Arbitrale", u"iscr_camera_arbitrale"_s},
    {u"sscEurEta"_s, u"Iscr. Eureta - Ass. Europea Prof. Tecniche", u"eureta"_s},
};

const Spunte altreAbilitazioni{
    {u"scelta2"_s, u"Consulente Tecnico (CTP)", u"fl_ct"_s},
    {u"scelta3"_s, u"Attività Professionale Esclusiva", u"fl_attivita_ex"_s},
    {u"scelta4"_s, u"Consulente Tecnico del Giudice (CTU)", u"fl_ctg"_s},
    {u"scelta5"_s, u"Ruolo Nazionale Periti Assicurativi", u"fl_RuoloNazAss"_s},
    {u"scelta6"_s, u"Tecnico in Acustica", u"fl_acustica"_s},
    {u"sscCriter"_s, u"Ispettore Impianti Termici", u"fl_criter"_s},
};

// Legge 818 and Dlgs 81/08 are not in this table because they bring further criteria with them;
// abilitazioni() creates their boxes one by one.
const Spunte leggi{
    {u"sscLegge4690"_s, u"DM 37/08 Impianti Elettrici (ex. Legge 46/90)", u"legge46/90"_s},
    {u"sscLegge4690_2"_s, u"DM 37/08 Impresa Esercente Attività Impiantistica", u"legge46/90_2"_s},
    {u"sscLegge49496"_s, u"Dlgs 494/96", u"legge494/96"_s},
    {u"sscLegge62694"_s, u"Dlgs 626/94", u"legge626/94"_s},
    {u"sscLegge402000"_s, u"Dlgs 40/00 - Consulente Trasporto Merci Pericolose", u"legge40/2000"_s},
    {u"sscCE"_s, u"Certificatore Energetico", u"fl_certificatore_energetico"_s},
};

} // namespace

// The less common criteria of a search of members. Hands back the conditions and their values, to be appended to the
// search's own.
class selrag2 : public Finestra
{
public:
    selrag2(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // Two boxes, "dal" and "al".
    struct Date
    {
        // The struct holds just the two pointers, so it can be copied freely and the copies act on
        // the same boxes. This is also why abilita() can be const.
        CampoData *dal;
        CampoData *al;
        AltriCriteri::Periodo periodo() const { return {dal->data(), al->data()}; }
        void abilita(bool si) const
        {
            dal->setEnabled(si);
            al->setEnabled(si);
        }
        Elemento elemento() const { return Fila{etichetta(u"dal"_s, dal), dal, etichetta(u"al"_s, al), al, Spazio{}}; }
    };

    Elemento altriDati();
    Elemento ricercaPerDate();
    Elemento abilitazioni();
    Elemento titoloEAttestati();

    template<class... V> CampoLista *lista(const QString &nome, const V &...origine);
    Elemento spunte(const Spunte &quali);
    CampoSpunta *spunta(const QString &nome, const char16_t *testo);
    Date date(const QString &nome, const QString &cosa);
    QButtonGroup *opzioni(const QString &nome, const QStringList &testi);

    void seguiLeggi();
    void caricaTitoli();
    void caricaAttestati();
    void azzera();
    void conferma();
    AltriCriteri criteri() const;

    // Filled by altriDati(), abilitazioni() and titoloEAttestati(), and read by criteri(). A list
    // added here needs no further code to become a condition, provided its codes can be compared
    // with the column.
    std::vector<std::pair<CampoLista *, QString>> m_uguali; // lists with their columns
    // Filled only by spunte(); boxes made directly with spunta() stay out and are read by name in
    // criteri().
    std::vector<std::pair<CampoSpunta *, QString>> m_veri;

    CampoTesto *m_attivita = conNome(u"criterio0"_s, new CampoTesto(7));
    CampoTesto *m_partitaIva = conNome(u"criterio1"_s, new CampoTesto(11));
    CampoTesto *m_codiceNazionale = conNome(u"mskCodNaz"_s, new CampoTesto(6));
    // From here on most pointers have no value until the builder method of their group has run.
    CampoLista *m_attivitaSpecifica;
    CampoLista *m_datoProfessionale;
    QButtonGroup *m_cosaData;
    Date m_date;

    CampoSpunta *m_legge818;
    CampoLista *m_sospeso818;
    CampoLista *m_requisiti818;
    QButtonGroup *m_cosaData818;
    Date m_date818;
    CampoSpunta *m_legge8108;
    QButtonGroup *m_cosaData8108;
    Date m_date8108;

    QButtonGroup *m_studio;
    CampoLista *m_titolo;
    CampoLista *m_tipoCorso;
    CampoLista *m_attestato;
    Date m_dateCorso;
    CampoLista *m_timbro;
    CampoLista *m_tesserino;
};

static const Catalogo::Voce<selrag2> voce(u"selrag2", Area::Libera);

selrag2::selrag2(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Altri criteri di ricerca"_s);
    // The builders are called inside the braces, which C++ evaluates from left to right, so the
    // widgets are created in the order in which they are written.
    const Colonna contenuto{
        Schede{{u"Altri &Dati", Colonna{altriDati(), ricercaPerDate(), Spazio{}}},
               {u"A&bilitazioni e Titolo di Studio", Colonna{abilitazioni(), titoloEAttestati(), Spazio{}}}},
        Pulsanti{
            {pulsante(u"cmdimposta"_s, u"&Imposta"_s, [this] { azzera(); })},
            {pulsante(u"cmdConferma"_s, u"&Conferma"_s, [this] { conferma(); }), uscita(u"cmdUscita"_s, u"&Esci"_s)}},
    };
    disponi(this, contenuto);
    // This comes after disponi() because azzera() looks for its lists and boxes among the children
    // of the window, and because the signals it sets off need every builder to have finished. It
    // also gives the window its starting state.
    azzera();
}

Elemento selrag2::altriDati()
{
    m_attivitaSpecifica = lista(u"ccriterio7"_s, u"SELECT attspec FROM attivita_specifiche ORDER BY attspec"_s);
    m_datoProfessionale = lista(u"ccriterio13"_s, u"SELECT DatiProf FROM dati_professionali ORDER BY DatiProf"_s);
    // Each call both creates the list and records its column in m_uguali, so a position should be
    // used only once.
    const auto daElenco = [this](size_t quale) {
        CampoLista *nuova = lista(elenchi[quale].nome, elenchi[quale].sql);
        m_uguali.emplace_back(nuova, elenchi[quale].colonna);
        return Modulo::Voce(elenchi[quale].etichetta, nuova);
    };
    // Both the entries and the SQL they are compared with depend on the edition, so this list
    // can't be a row of elenchi. The two calls must receive the same edition for codes and
    // expression to agree.
    CampoLista *cassa = lista(u"ccriterio11"_s, StatiCassa::voci(sessione().edizione));
    m_uguali.emplace_back(cassa, StatiCassa::sqlStato(sessione().edizione));
    return Gruppo{u"Opzioni di Ricerca",
                  Colonna{Quadro{
                              {{u"Attività", m_attivita}, {u"Partita IVA", m_partitaIva}},
                              {daElenco(0), daElenco(1)},
                              {daElenco(2), daElenco(3)},
                              {daElenco(4), daElenco(5)},
                              {daElenco(6), {u"Attività spec. dich.", m_attivitaSpecifica}},
                              {{u"Iscriz. "_s + StatiCassa::cassa(sessione().edizione), cassa}, daElenco(7)},
                              {{u"Dati Professionali", m_datoProfessionale}, {u"Cod. Naz.", m_codiceNazionale}},
                          },
                          spunte(spunteAltriDati)}};
}

Elemento selrag2::ricercaPerDate()
{
    // The position of each text becomes the button's id, which criteri() casts to DataCercata, so
    // the texts must follow the order of that enum. For example, "Data di Nascita" has id 3, which
    // is Nascita. The layout below shows the buttons in another order without touching their ids.
    m_cosaData = opzioni(u"rdata"_s,
                         {u"Data iscrizione Ravi/Elenco"_s, u"Data Cancellazione (decorrenza)"_s, u"Data Sospensione"_s,
                          u"Data di Nascita"_s, u"Data Revoca Sospensione"_s, u"Data Cancellazione (delibera)"_s});
    m_date = date(u"ricdata"_s, u"Ricerca per date"_s);
    // checkedId() is -1 while nothing is chosen, and the two date boxes then stay disabled.
    quando(m_cosaData, &QButtonGroup::idToggled, [this] { m_date.abilita(m_cosaData->checkedId() >= 0); });
    const auto opzione = [this](int quale) { return Elemento(m_cosaData->button(quale)); };
    return Gruppo{u"Ricerca per date", Colonna{Fila{Colonna{opzione(0), opzione(3)}, Colonna{opzione(1), opzione(5)},
                                                    Colonna{opzione(2), opzione(4)}, Spazio{}},
                                               m_date.elemento()}};
}

Elemento selrag2::abilitazioni()
{
    m_legge818 = spunta(u"sscLegge818"_s, u"Legge 818");
    m_sospeso818 =
        lista(u"cmbSospeso818"_s, std::vector<VoceLista>{{u"Sospesi"_s, true}, {u"Abilitazione in regola !"_s, false}});
    // Created without a source, so it holds only the blank entry and the requirements follow it.
    // Each one serves as both text and code, because the column is compared with the text.
    m_requisiti818 = lista(u"cmbRequisiti818"_s);
    for (const QString &requisito : Elenchi::requisiti818())
        m_requisiti818->aggiungi(requisito, requisito);
    m_uguali.emplace_back(m_requisiti818, u"ragioniere.Requisiti818"_s);
    m_cosaData818 = opzioni(u"rdata2"_s, {u"Data della Domanda"_s, u"Data della Delibera"_s});
    m_date818 = date(u"ricdata2"_s, u"Legge 818"_s);
    // The period of Legge 818 opens only once one of its two dates is chosen, so this choice must
    // call seguiLeggi() as well. The choice for Dlgs 81/08 needs no such link, since its period
    // depends on the law alone.
    quando(m_cosaData818, &QButtonGroup::idToggled, [this] { seguiLeggi(); });

    m_legge8108 = spunta(u"sscLegge8108"_s, u"Dlgs 81/08");
    m_cosaData8108 = opzioni(u"rdata3"_s, {u"Data dell'Abilitazione"_s, u"Data dell'ultimo aggiornamento"_s});
    m_date8108 = date(u"ricdata5"_s, u"Dlgs 81/08"_s);
    for (CampoSpunta *legge : {m_legge818, m_legge8108})
        quando(legge, &QCheckBox::toggled, [this] { seguiLeggi(); });
    const auto conDate = [](const QButtonGroup *quale, const Date &date) {
        return Fila{quale->button(0), quale->button(1), date.elemento()};
    };
    return Fila{Gruppo{u"Abilitazioni", Colonna{Fila{m_legge818, Modulo{{u"Sospensione", m_sospeso818}},
                                                     Modulo{{u"Requisiti", m_requisiti818}}},
                                                conDate(m_cosaData818, m_date818),
                                                Fila{m_legge8108, conDate(m_cosaData8108, m_date8108)}, spunte(leggi)}},
                Gruppo{u"Altre Abilitazioni", Colonna{spunte(altreAbilitazioni), Spazio{}}}};
}

Elemento selrag2::titoloEAttestati()
{
    m_studio = opzioni(u"studio"_s, {u"Diploma"_s, u"Laurea"_s});
    m_titolo = lista(u"ccriterio6"_s);
    m_uguali.emplace_back(m_titolo, u"titolo_studio_rag.cd_titolo"_s);
    // Connected before azzera() selects the first button, and it is that selection which loads the
    // titles for the first time.
    quando(m_studio, &QButtonGroup::idToggled, [this] { caricaTitoli(); });

    m_tipoCorso = lista(u"ccriterio15"_s, Corsi::voci(sessione().edizione));
    // What is removed is the blank that lista() has just inserted, which leaves the first entry of
    // Corsi::voci at position 0.
    m_tipoCorso->removeItem(0); // the courses of no type are the list's empty entry
    // With a single entry there is nothing to choose between.
    m_tipoCorso->setEnabled(m_tipoCorso->count() > 1);
    m_attestato = lista(u"ccriterio12"_s);
    m_dateCorso = date(u"ricDataCorso"_s, u"Attestati di Frequenza"_s);
    // The connection waits until m_attestato exists, because caricaAttestati() writes to it.
    quando(m_tipoCorso, &QComboBox::currentIndexChanged, [this] { caricaAttestati(); });
    // The first load is made by hand: setting a list to the position it already has sends no
    // signal, so azzera() wouldn't bring it about.
    caricaAttestati();

    m_tesserino = lista(u"ccriterio1"_s, std::vector<VoceLista>{{u"Consegnato"_s, true}, {u"Non Consegnato"_s, false}});
    m_timbro = lista(u"ccriterio14"_s,
                     std::vector<VoceLista>{{u"Consegnato all'iscritto"_s, true}, {u"Restituito all'albo"_s, false}});
    // Position 0 is the blank from lista(). Only its text changes; it still has no code, so
    // criteri() reads it as no condition.
    for (CampoLista *consegna : {m_tesserino, m_timbro})
        consegna->setItemText(0, u"(qualsiasi)"_s);
    return Colonna{Gruppo{u"Titolo di Studio", Fila{m_studio->button(0), m_studio->button(1),
                                                    Modulo{{u"Titolo Studio", m_titolo}}, Spazio{}}},
                   Gruppo{u"Attestati di Frequenza",
                          Colonna{Modulo{{u"Tipo Corso", m_tipoCorso}, {u"Attestato di Frequenza", m_attestato}},
                                  m_dateCorso.elemento()}},
                   Fila{Modulo{{u"Tesserino", m_tesserino}}, Modulo{{u"Timbro", m_timbro}}, Spazio{}}};
}

// A list that begins with no choice.
template<class... V> CampoLista *selrag2::lista(const QString &nome, const V &...origine)
{
    auto *nuova = conNome(nome, new CampoLista);
    // A fixed minimum length stops long descriptions from widening the window.
    nuova->setMinimumContentsLength(22);
    nuova->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    // Takes no source or exactly one. A QString is run as a query on the database, while anything
    // else is handed over as ready entries; the choice is made at compile time because the two
    // calls differ in their arguments.
    if constexpr (sizeof...(V) > 0) {
        if constexpr (std::is_same_v<V..., QString>)
            riempiLista(nuova, db(), origine...);
        else
            riempiLista(nuova, origine...);
    }
    // The blank goes in after the filling so that it stands first, at the position to which
    // azzera() returns each list.
    nuova->insertItem(0, QString());
    nuova->setCurrentIndex(0);
    return nuova;
}

CampoSpunta *selrag2::spunta(const QString &nome, const char16_t *testo)
{
    return conNome(nome, new CampoSpunta(QStringView(testo).toString()));
}

Elemento selrag2::spunte(const Spunte &quali)
{
    auto *colonna = new QVBoxLayout;
    for (const Spunta &quale : quali) {
        CampoSpunta *nuova = spunta(quale.nome, quale.testo);
        // This is what makes the box count in the search: criteri() copies the column into veri
        // when the box is checked.
        m_veri.emplace_back(nuova, quale.colonna);
        colonna->addWidget(nuova);
    }
    return colonna;
}

selrag2::Date selrag2::date(const QString &nome, const QString &cosa)
{
    const Date nuove{conNome(nome + u'0', new CampoData), conNome(nome + u'1', new CampoData)};
    // The visible labels are the same "dal" and "al" for every pair, so the accessible name adds
    // what the dates are about.
    nuove.dal->setAccessibleName(cosa + u", dal"_s);
    nuove.al->setAccessibleName(cosa + u", al"_s);
    for (CampoData *campo : {nuove.dal, nuove.al}) {
        // The check is made on leaving the box, so a half-typed date isn't reported. campo is
        // captured by value because the handler outlives the loop.
        quandoLascia(campo, [this, campo] {
            esigi(!campo->errato(), u"Data non valida !"_s, campo, Icona::Avviso, sessione().edizione.titoloEnte);
        });
    }
    return nuove;
}

QButtonGroup *selrag2::opzioni(const QString &nome, const QStringList &testi)
{
    // Radio buttons with the same parent exclude one another by default; a group of their own
    // limits that to the ones listed in testi.
    auto *gruppo = new QButtonGroup(this);
    for (const QString &testo : testi) {
        auto *opzione = conNome(nome + QString::number(gruppo->buttons().size()), new QRadioButton(testo));
        // The size is read before the button is added, so ids run 0, 1, 2 in the order of testi
        // and match the number at the end of the widget's name.
        gruppo->addButton(opzione, int(gruppo->buttons().size()));
    }
    return gruppo;
}

// What counts only together with a law can't be set without it.
void selrag2::seguiLeggi()
{
    const bool con818 = m_legge818->isChecked();
    m_sospeso818->setEnabled(con818);
    for (QAbstractButton *opzione : m_cosaData818->buttons())
        opzione->setEnabled(con818);
    // The two laws differ here. For 818 a column must be chosen before a period means anything,
    // whereas for 81/08 the date of the last update serves when neither button is chosen. Disabled
    // boxes keep their contents, but AltriCriteri ignores them while the law is off.
    m_date818.abilita(con818 && m_cosaData818->checkedId() >= 0);
    for (QAbstractButton *opzione : m_cosaData8108->buttons())
        opzione->setEnabled(m_legge8108->isChecked());
    m_date8108.abilita(m_legge8108->isChecked());
}

void selrag2::caricaTitoli()
{
    // The query excludes the other kind instead of asking for the chosen one, so a title with no
    // tipo_studio appears under both. With Diploma, id 0, it leaves out "L" and keeps "D" and the
    // blanks.
    riempiLista(m_titolo, db(),
                u"SELECT %1, cd_titolo FROM titolo_studio WHERE COALESCE(tipo_studio, '') <> ? "
                "ORDER BY ds_titolo, ds_specializzazione"_s.arg(Elenchi::titolo),
                m_studio->checkedId() == 0 ? u"L"_s : u"D"_s);
    m_titolo->insertItem(0, QString());
    m_titolo->setCurrentIndex(0);
}

void selrag2::caricaAttestati()
{
    // An entry without a code gives 0, and 0 IN (0, tip_attfreq) is true for every row, so all
    // certificates are listed. With type 3, only rows whose tip_attfreq is 3 pass.
    const int tipo = m_tipoCorso->codice().toInt();
    riempiLista(m_attestato, db(),
                u"SELECT attfreq FROM attestati_frequenza WHERE ? IN (0, tip_attfreq) ORDER BY attfreq"_s, tipo);
    m_attestato->insertItem(0, QString());
    m_attestato->setCurrentIndex(0);
}

// The dates of the laws and of the courses stay.
void selrag2::azzera()
{
    // Resetting the course type from another entry also reloads the certificates through its
    // signal.
    for (CampoLista *lista : findChildren<CampoLista *>())
        lista->setCurrentIndex(0);
    for (CampoSpunta *spunta : findChildren<CampoSpunta *>())
        spunta->setChecked(false);
    for (QLineEdit *testo :
         std::initializer_list<QLineEdit *>{m_attivita, m_partitaIva, m_codiceNazionale, m_date.dal, m_date.al})
        testo->clear();
    // An exclusive group refuses to uncheck its checked button, so the rule is lifted while the
    // choice is cleared and then restored.
    m_cosaData->setExclusive(false);
    for (QAbstractButton *opzione : m_cosaData->buttons())
        opzione->setChecked(false);
    m_cosaData->setExclusive(true);
    m_date.abilita(false);
    // One kind of study is always selected, so this goes back to Diploma instead of clearing the
    // group.
    m_studio->button(0)->setChecked(true);
    // Called directly because boxes that were already unchecked, as when the window opens, send no
    // signal.
    seguiLeggi();
}

void selrag2::conferma()
{
    // One end of the period is enough. With neither, AltriCriteri::date() would add no condition
    // and the chosen kind of date would be silently ignored.
    esigi(m_cosaData->checkedId() < 0 || !m_date.periodo().vuoto(), u"Data non corretta!"_s, m_date.dal, Icona::Errore,
          u"Attenzione!"_s);
    // The result is stored before close(), and confermato is set only on this path.
    m_esito.dati = criteri().condizione(sessione().edizione, apertura().elencoSpeciale);
    m_esito.confermato = true;
    close();
}

AltriCriteri selrag2::criteri() const
{
    // Keeps three cases apart: no choice gives nullopt and adds no condition, while true and false
    // are both conditions. Reading the code directly as a bool would turn no choice into "no".
    const auto scelta = [](const CampoLista *lista) {
        return lista->codice().isValid() ? std::optional(lista->codice().toBool()) : std::nullopt;
    };
    // Designated initialisers must follow the order in which AltriCriteri declares its fields.
    // Those left out keep their defaults until the code below fills them.
    AltriCriteri criteri{.attivita = m_attivita->testo(),
                         .attestato = {m_attestato->codice().toString(), m_tipoCorso->codice().toInt(),
                                       m_dateCorso.periodo().dal, m_dateCorso.periodo().al},
                         .attivitaSpecifica = m_attivitaSpecifica->codice().toString(),
                         .datoProfessionale = m_datoProfessionale->codice().toString(),
                         .legge818 = m_legge818->isChecked(),
                         .sospeso818 = scelta(m_sospeso818),
                         .periodo818 = m_date818.periodo(),
                         .legge8108 = m_legge8108->isChecked(),
                         .periodo8108 = m_date8108.periodo(),
                         .data = AltriCriteri::DataCercata(m_cosaData->checkedId()),
                         .periodo = m_date.periodo(),
                         .timbroConsegnato = scelta(m_timbro),
                         .tesserinoConsegnato = scelta(m_tesserino)};
    // With no button chosen data818 stays empty, and the period is then not used.
    if (const int quale = m_cosaData818->checkedId(); quale >= 0)
        criteri.data818 = quale == 0 ? u"dt_domanda818"_s : u"dt_delibera818"_s;
    // Only the first button changes the column; the second, or none, leaves the default,
    // dt_agg_legge81/08.
    if (m_cosaData8108->checkedId() == 0)
        criteri.data8108 = u"dt_abil_legge81/08"_s;

    // A list left on its blank entry has no valid code and is passed over.
    for (const auto &[lista, colonna] : m_uguali) {
        if (lista->codice().isValid())
            criteri.uguali.emplace_back(colonna, lista->codice());
    }
    for (const auto &[testo, colonna] : {std::pair(m_partitaIva, u"ragioniere.cd_partita_iva"_s),
                                         std::pair(m_codiceNazionale, u"ragioniere.codnaz"_s)}) {
        if (!testo->testo().isEmpty())
            criteri.uguali.emplace_back(colonna, testo->testo());
    }
    for (const auto &[spunta, colonna] : m_veri) {
        if (spunta->isChecked())
            criteri.veri << colonna;
    }
    return criteri;
}
