/*
 * Builds the controls of frmStampa3 and governs their state. chi, selezione, ordinamento and
 * contenuto create the fields that have no initial value in the class, so they must run before the
 * rest. riempi then loads the lists and the starting choices, adatta hides what the edition or the
 * settings have no use for, judging by what riempi loaded, and abilita works out from the current
 * choices what can be used. The codes given to the options here are read back as numbers when the
 * window collects its choices.
 */
#include "core/setting_names.h"
#include "prints/lists/list_choices_window.h"
#include "prints/lists/register_print.h"
#include "prints/lists/register_print_window.h"
#include "registers/common/people/consents.h"
#include "registers/common/status/sections.h"

namespace {

// Asked by both ordinamento and riempi, so that sorting by section is offered in the same editions
// as the list of sections.
bool stampaPerSezioni(const Edizione &edizione)
{
    return edizione.conSezioni() && !edizione.e({u"MERIDANT"});
}

// Two choices side by side, "0" and "1"; the first is chosen.
CampoOpzioni *traDue(const QString &nome, const QString &prima, const QString &seconda)
{
    return conNome(nome, new CampoOpzioni({{prima, u"0"_s}, {seconda, u"1"_s}}, u"0"_s, Qt::Horizontal));
}

} // namespace

Elemento frmStampa3::chi()
{
    const QString ravi = u"&Ravi"_s;
    // MERIDANT gets a single option with code 0. The field still exists and has a value, so scelta
    // can read it without a special case.
    m_registro = sessione().edizione.e({u"MERIDANT"})
                     ? conNome(u"optAlbo"_s, new CampoOpzioni({{ravi, u"0"_s}}, u"0"_s))
                     : traDue(u"optAlbo"_s, ravi, u"Elenco Specia&le"_s);
    m_dataCancellazione = traDue(u"optSelCanc"_s, u"Decorrenza"_s, u"Delibera"_s);
    // Kept in a variable because its box is needed twice: in the layout below and in abilita,
    // which shows it while the cancelled are ticked.
    const Gruppo cancellati(u"Cancellati", Modulo{{u"Dal", m_cancellatiDal}, {u"Per data di", m_dataCancellazione}});
    m_riquadroCancellati = cancellati.riquadro();
    return Gruppo{u"Registro",
                  Colonna{m_registro, Modulo{{u"Scelta Ravi", m_albo}, {u"Situazione alla data", m_giorno}},
                          Fila{m_iscritti, m_sospesi, m_cancellati, Spazio{}}, cancellati, Spazio{}}};
}

Elemento frmStampa3::selezione()
{
    m_lettere = traDue(u"optLettere"_s, u"&Tutti"_s, u"&Dalla lettera"_s);
    m_dalla = campoLettera(u"txtLettera0"_s);
    m_alla = campoLettera(u"txtLettera1"_s);
    return Gruppo{u"Selezione", Colonna{Fila{m_lettere, m_dalla, u"alla", m_alla, Spazio{}},
                                        Modulo{{u"Sezione", m_sezione}, {u"Settore", m_settore}}}};
}

Elemento frmStampa3::ordinamento()
{
    const Edizione &edizione = sessione().edizione;
    // The codes are cast to SceltaStampa::Ordine in scelta, so they must agree with that enum. The
    // position on screen doesn't matter: 0 goes in front of 1.
    std::vector<std::pair<QString, QString>> ordini{{u"&Cognome, nome"_s, u"1"_s}, {u"Data d'iscri&zione"_s, u"2"_s}};
    // An edition gets either the section number (3) or the registration number (0), not both.
    if (stampaPerSezioni(edizione))
        ordini.emplace_back(u"&Numero sezione"_s, u"3"_s);
    else
        ordini.emplace(ordini.begin(), u"&Numero d'iscrizione"_s, u"0"_s);
    if (edizione.e({u"DORVALIS"}))
        ordini.emplace_back(u"Data &anzianità"_s, u"4"_s);
    // The default is 1, by surname, a code that is present in every edition.
    m_ordine = conNome(u"optOrdinamento"_s, new CampoOpzioni(ordini, u"1"_s));
    m_ordineIndice = traDue(u"optOrdinaElenco"_s, u"Co&gnome, nome"_s, u"Nu&mero Iscrizione"_s);
    const Gruppo indice(u"Ordinamento dell'elenco sintetico", m_ordineIndice);
    m_riquadroIndice = conNome(u"fraOrdinaElenco"_s, indice.riquadro());
    return Gruppo{u"Ordinamento", Colonna{m_ordine, m_conIndice, indice, Spazio{}}};
}

Elemento frmStampa3::contenuto()
{
    // Code 1, all addresses, also makes StampaAlboAllaData pass over the photos and the short
    // list.
    m_indirizzi = traDue(u"OpIndirizzi"_s, u"Indirizzi predefiniti"_s, u"Tutti gli indirizzi"_s);
    return Gruppo{u"Contenuto", Colonna{m_indirizzi, Modulo{{u"Pri&vacy", m_profilo}}, m_conFoto, m_disciplina,
                                        m_titoloSolito, m_titolo}};
}

void frmStampa3::riempi()
{
    const Edizione &edizione = sessione().edizione;
    m_albo->aggiungi(u"(tutti)"_s, 0);
    m_albo->setEnabled(sessione().collegio.numeroAlbi >= 2);
    // The bound value switches the whole query: with fewer than two registers the list is
    // disabled, the condition is false and "(tutti)" stays the sole entry.
    for (const Riga &albo : db().righe(u"SELECT ds_collegio, nr_albo, fl_default FROM tb_collegio_setup "
                                       "WHERE nr_albo > 0 AND ?"_s,
                                       m_albo->isEnabled())) {
        m_albo->aggiungi(albo.testo(0), albo.intero(1));
        if (albo.vero(2))
            m_albo->imposta(albo.intero(1));
    }
    riempiLista(m_profilo, Consensi::profili(sessione()));
    if (stampaPerSezioni(edizione)) {
        const bool dorvalis = edizione.e({u"DORVALIS"});
        // scelta recognises this entry by its position 0 and then sets no filter. "(non
        // specificata)" at the end is a real choice and does filter.
        std::vector<VoceLista> sezioni{{u"(tutte le sezioni)"_s, {}}};
        for (const QString &sezione : Sezioni::tutte(sessione())) {
            const QString chi = !dorvalis         ? QString()
                                : sezione == u"A" ? u" Commercialisti"_s
                                                  : u" Esperti Contabili"_s;
            sezioni.push_back({u"Sezione "_s + sezione + chi, sezione});
        }
        sezioni.push_back({u"(non specificata)"_s, u""_s});
        riempiLista(m_sezione, sezioni);
    }
    if (edizione.e({u"SOLVARIS"})) {
        // UNION drops duplicates, so a section with many sectors is listed once, and sorting puts
        // "A" ahead of "A - b  Descrizione". scelta and titolo cut these texts at fixed positions,
        // so the format can't change without them.
        riempiLista(
            m_settore, db(),
            u"SELECT '' UNION SELECT Sezione FROM tb_settori WHERE AppName = ?1 UNION SELECT "
            "printf('%s - %s  %s', Sezione, Settore, Descrizione) FROM tb_settori WHERE AppName = ?1 ORDER BY 1"_s,
            edizione.codice);
    }
    // A list without a selection takes its first entry; one already set, such as the default
    // register, keeps its own. An empty list stays without a selection.
    for (CampoLista *lista : {m_albo, m_profilo, m_sezione, m_settore})
        lista->setCurrentIndex(std::max(lista->currentIndex(), 0));
    m_giorno->impostaData(dialogo().oggi());
    m_dalla->setText(u"A"_s);
    m_alla->setText(u"Z"_s);
    m_iscritti->setChecked(true);
    m_titoloSolito->setChecked(true);
}

void frmStampa3::adatta()
{
    // Counts the entries that riempi loaded, so it has to run after it.
    mostraRiga(m_sezione, m_sezione->count() > 0);
    mostraRiga(m_settore, m_settore->count() > 0);
    const bool conIndice = sessione().edizione.e({u"DORVALIS", u"MERIDANT"});
    m_conIndice->setVisible(conIndice);
    m_riquadroIndice->setVisible(conIndice);
    m_conFoto->setEnabled(!sessione().cartelle.trovaFileStampa(StampaAlbo::conFoto).isEmpty());
    m_disciplina->setVisible(sessione().impostazioni(Impostazioni::PubblicazioneDisciplina) != 0);
}

void frmStampa3::abilita()
{
    const bool inCarica = m_iscritti->isChecked() || m_sospesi->isChecked();
    const bool cancellati = m_cancellati->isChecked();
    // The day must be valid as soon as the registered or the suspended are ticked. With the
    // cancelled alone it isn't checked, and with no box ticked the buttons are off. A wrong
    // starting date blocks them only while the cancelled are ticked.
    for (QPushButton *comando : m_comandi)
        comando->setEnabled((inCarica ? m_giorno->valida() : cancellati) && !(cancellati && m_cancellatiDal->errato()));
    m_riquadroCancellati->setVisible(cancellati);
    // scelta looks at whether these fields are enabled to decide if the letters count, so their
    // state is more than appearance.
    for (CampoTesto *lettera : {m_dalla, m_alla})
        lettera->setEnabled(m_lettere->valore().toInt() == 1);
    m_riquadroIndice->setEnabled(m_conIndice->isChecked());
    m_titolo->setEnabled(!m_titoloSolito->isChecked());
}
