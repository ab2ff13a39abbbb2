/*
 * Builds the fields of the settings window, one method for each tab. Small helpers make a field,
 * name it and enter it in the window's form; semplice also files it under the name of its setting,
 * the key that ParametriProtocollo uses. Fields that don't match one simple setting are kept in
 * members instead, or paired with a member of ParametriSdC. The numbers behind choices and lists
 * are saved values, so their order matters.
 */
#include "core/setting_names.h"
#include "protocol/prints/settings/mailbox_panel.h"
#include "protocol/prints/settings/parameters_window.h"
#include "protocol/prints/settings/stamp_panel.h"
#include "protocol/service/access_codes.h"
#include "ui/lists.h"

// The tabs of the settings window.
namespace Protocollo {

using namespace Impostazioni;

// Gives back the field it was passed, with its own type, so that calls can be nested inside a
// layout. Fields made through the helpers below come through here, which is how they get their
// name and enter the form.
template<class C> C *frmProtParametri::campo(const QString &nome, C *nuovo, const QString &aiuto)
{
    nuovo->setToolTip(aiuto);
    return m_maschera.inModifica(conNome(nome, nuovo));
}

template<class C> C *frmProtParametri::semplice(QStringView impostazione, C *suo)
{
    // The key must be the setting's name, since ParametriProtocollo::semplici is keyed in the same
    // way. A second field for the same setting would replace the first.
    m_semplici[impostazione.toString()] = suo;
    return suo;
}

CampoSpunta *frmProtParametri::spunta(const QString &nome, const QString &testo, const QString &aiuto)
{
    return campo(nome, new CampoSpunta(testo), aiuto);
}

CampoOpzioni *frmProtParametri::opzioni(const QString &nome, const QStringList &scelte)
{
    std::vector<std::pair<QString, QString>> numerate;
    // The value of a choice is its position, taken from the size before it is added: the first
    // gets "0", the third "2". A new choice put in the middle would therefore shift the meaning of
    // values already saved.
    for (const QString &scelta : scelte)
        numerate.emplace_back(scelta, QString::number(numerate.size()));
    // The first choice is the default, so it should be the neutral one, as "non attivo" is for
    // optParam.
    return campo(nome, new CampoOpzioni(numerate, u"0"_s));
}

CampoData *frmProtParametri::data(const QString &nome, const QString &seErrata)
{
    CampoData *nuova = campo(nome, new CampoData, u"Inserire la data di riferimento."_s);
    // The message differs from date to date, so the caller supplies it.
    nuova->seErrato(seErrata);
    return nuova;
}

CampoTesto *frmProtParametri::segreto(const QString &nome)
{
    CampoTesto *nuovo = campo(nome, new CampoTesto);
    // Hides the characters on the screen only; the field's text stays as typed.
    nuovo->setEchoMode(QLineEdit::Password);
    return nuovo;
}

Elemento frmProtParametri::registro()
{
    // Kept in a member as well as under its setting. Its first choice has value 0, which
    // senzaPrimoRegistro takes as switched off.
    m_informatico =
        semplice(ProtocolloInformatico.nome,
                 opzioni(u"optParam"_s,
                         {u"Protocollo Informatico non attivo"_s, u"Protocollo Informatico attivo - controllo base"_s,
                          u"Protocollo Informatico attivo - controllo a norma DPCM 3-12-2013"_s}));
    m_primoRegistro = data(u"mskDataRGP"_s, u"Data primo registro non valida!"_s);
    CampoSpunta *oggi = semplice(ProtocolloRgpOggi.nome, spunta(u"chkRgpOggi"_s, u"Abilita RGP corrente"_s,
                                                                u"Abilita l'emissione del RGP in data corrente"_s));
    // Not passed to semplice, because the third choice needs the number typed beside it: the two
    // fields have to be read together.
    m_liste = opzioni(u"optListe"_s, {u"Non sviluppare le liste"_s, u"Sviluppa tutte le liste"_s,
                                      u"Sviluppa le liste fino a: (nr. elementi)"_s});
    m_componenti = campo(u"txtNumComponenti"_s, new CampoTesto(5));
    // Digits alone, and an empty field is accepted too.
    m_componenti->accetta(u"\\d*"_s);
    // The space above the number pushes it down to the level of the last choice, the one it
    // belongs to. The frame itself is kept so that it can be reached as a whole.
    m_riquadroListe = conNome(
        u"fraListe"_s,
        Gruppo{u"Sviluppo liste sul registro", Fila{m_liste, Colonna{Spazio{}, m_componenti}, Spazio{}}}.riquadro());
    const Gruppo informatico{
        u"Protocollo Informatico",
        Colonna{m_informatico, Modulo{{u"Data primo registro giornaliero di protocollo", m_primoRegistro}}, oggi}};
    // The preservation box belongs to this tab, so its fields are made during this call.
    return Fila{Colonna{informatico, m_riquadroListe, Spazio{}}, Colonna{conservazione(), Spazio{}}};
}

Elemento frmProtParametri::conservazione()
{
    // Pairs a field with the member of ParametriSdC that it shows, so that one loop over
    // m_servizio can serve them all. emplace_back returns the new pair, and its first half is the
    // field to lay out; the pointer is copied, so later growth of the vector doesn't affect it.
    const auto dato = [this](CampoTesto *suo, QString ParametriSdC::*parametro) {
        return m_servizio.emplace_back(suo, parametro).first;
    };
    const auto testo = [this](const QString &nome) { return campo(nome, new CampoTesto); };
    // The address is a simple setting of its own, and salva checks it by itself; the other five
    // belong to the account.
    const Modulo accesso{{u"Indirizzo (https)", semplice(ConservazioneIndirizzo.nome, testo(u"txtIndirizzoSdC"_s))},
                         {u"Username", dato(testo(u"txtUserNameSdC"_s), &ParametriSdC::UsernameSdC)},
                         {u"Password", dato(segreto(u"txtPwdSoapSdC"_s), &ParametriSdC::PwdSoapSdC)},
                         {u"Codice Cliente", dato(testo(u"txtCodClienteSdC"_s), &ParametriSdC::CodClienteSdC)},
                         {u"Codice Ente", dato(testo(u"txtCodEnteSdC"_s), &ParametriSdC::CodEnteSdC)},
                         {u"Id Registro", dato(testo(u"txtCodRgpSdC"_s), &ParametriSdC::CodRgpSdC)}};
    // The position of the choice is its value here too, from 0 for "Non previsto" to 3 for sending
    // without a signature.
    m_firma = opzioni(u"optFirmaSdC"_s,
                      {u"Non previsto"_s, u"Invio con firma elettronica massiva remota"_s,
                       u"Invio con firma elettronica apposta manualmente"_s, u"Invio senza firma elettronica"_s});
    return Gruppo{u"Servizio di Conservazione", Colonna{accesso, m_firma}};
}

Elemento frmProtParametri::registrazione()
{
    const QString diretto = u"Abilita l'inserimento diretto dei nominativi sul protocollo"_s;
    m_etichette = spunta(u"chkStampaEtichetteWord"_s, u"Stampa etichette Word"_s);
    m_mailto = spunta(u"chkMailto"_s, u"Genera email con \"Mailto\""_s, diretto);
    m_eml = spunta(u"chkMailEML"_s, u"Genera email EML"_s, diretto);
    // Both ticks must exist before they are tied together, so they are made here and only placed
    // in the column further down.
    alPiuUna({m_mailto, m_eml});
    // Filed under its setting and also kept in a member, so that the window can reach it directly.
    m_fascicoli =
        semplice(ProtocolloFascicoliMultipli.nome, spunta(u"chkFascicoliMultipli"_s, u"Fascicoli multipli"_s));
    // The value is the number given with each text, not its position. The texts that begin with a
    // plus sign build on the level before: 3 includes what 1 and 2 switch on.
    CampoLista *livelli = nuovaLista({{u"Non attivo"_s, 0},
                                      {u"Attiva gestione argomenti"_s, 1},
                                      {u"+Attiva assegnazione sul protocollo"_s, 2},
                                      {u"+Attiva ricerca protocolli"_s, 3}});
    // The order of this list is the order on the screen. Fields that are made in place here need
    // no member, as they are found again through their setting.
    const Colonna voci{
        semplice(ProtocolloNumeroSuccessivo.nome, spunta(u"chkNumeroSuccessivo"_s, u"Visualizza numero successivo"_s,
                                                         u"Visualizza il numero di protocollo successivo"_s)),
        semplice(ProtocolloNoCorrispondenti.nome,
                 spunta(u"chkNoCorrispondenti"_s, u"Non usare la gestione dei corrispondenti (***)"_s, diretto)),
        semplice(ProtocolloAnnotazioni.nome,
                 spunta(u"chkAnnotazioni"_s, u"Inserimento oggetto da elenco annotazioni (NON ATTIVO)"_s,
                        u"Inserimento oggetto da elenco annotazioni (tabella del menù strumenti)"_s)),
        m_fascicoli,
        semplice(ProtocolloWorkflow.nome, spunta(u"chkWorkflow"_s, u"Gestione Workflow"_s)),
        m_etichette,
        m_mailto,
        m_eml,
        Modulo{{u"Argomenti Multilivello",
                semplice(ProtocolloArgomentiMultilivello.nome, campo(u"cmbArgomentiMultilivello"_s, livelli))}},
        Spazio{}};

    // These two ticks share a box with the list of users, but none of the three is filed as a
    // simple setting.
    m_annotazioni = spunta(u"chkAnnotazioniExt"_s, u"Annotazioni"_s);
    m_notifiche = spunta(u"chkNotificheManuali"_s, u"Notifiche"_s);
    // A memo because the text has one user on each line; it may stay empty.
    m_utenti =
        campo(u"txtUtentiAnnotazioniExt"_s, new CampoMemo, u"Inserie gli utenti abilitati, uno per riga (ozpionale)"_s);
    m_account = campo(u"cmbAccountvekMailFax"_s, new CampoLista);
    return Fila{
        Gruppo{u"Registrazione", voci},
        Colonna{
            Gruppo{u"Annotazioni e Notifiche manuali", Colonna{Fila{m_annotazioni, m_notifiche, Spazio{}},
                                                               etichetta(u"Utenti abilitati"_s, m_utenti), m_utenti}},
            Gruppo{u"Notifica Avvenuta Protocollazione", Modulo{{u"Selezionare l'account VekMailFax", m_account}}}}};
}

Elemento frmProtParametri::documenti()
{
    // The panel is given the form as well, so that its own fields can be entered there.
    m_segnatura = new PannelloSegnatura(*this, m_maschera);
    CampoOpzioni *scanner =
        semplice(ProtocolloScanner.nome, opzioni(u"optScanner"_s, {u"Nessuna"_s, u"Automatica"_s, u"Manuale"_s}));
    // The tips go on the single buttons, found as children of the field. The indexes follow the
    // order of the choices above, so adding or moving a choice means adjusting them.
    const QList<QRadioButton *> modi = scanner->findChildren<QRadioButton *>();
    modi[1]->setToolTip(u"Attiva la scansione senza pannello di controllo"_s);
    modi[2]->setToolTip(u"Attiva la scansione con pannello di controllo"_s);
    const Colonna cartella{
        Modulo{{u"Cartella", semplice(ProtocolloPercorsoI.nome, campo(u"txtPercorsoI"_s, new CampoTesto))}},
        semplice(ProtocolloEliminaFileDopoConferma.nome,
                 spunta(u"chkEliminaFileDopoConferma"_s, u"Elimina file dopo conferma prot."_s,
                        u"Abilita l'eliminazione del file dopo l'inserimento del protocollo"_s))};
    // The mailbox panel enters the form like a field, but its contents are written slot by slot
    // and not by ParametriProtocollo::salva.
    return Fila{Colonna{Gruppo{u"Opzioni di segnatura", m_segnatura}, Gruppo{u"Scansione", scanner}, Spazio{}},
                Colonna{Gruppo{u"Protocolla Msg/Eml da cartella (IN)", cartella},
                        Gruppo{u"Protocolla Email da IMAP", m_maschera.inModifica(new PannelloCaselle(*this))}}};
}

Elemento frmProtParametri::sicurezza()
{
    // The values run from 0 to 2 in the order of these texts, and the first sets no limit.
    CampoOpzioni *livello =
        semplice(ProtocolloSicurezza.nome,
                 opzioni(u"optSicurezza"_s,
                         {u"Sicurezza avanzata non attiva"_s,
                          u"Limita l'accesso ai protocolli per operatore (escluso amministratori)"_s,
                          u"Limita l'accesso agli operatori dei workflow (escluso amministratori e power user)"_s}));
    m_inizioUnita = data(u"mskDataUO"_s, u"Data unità organizzative non valida!"_s);
    std::vector<Modulo::Voce> codici;
    for (const auto &[impostazione, titolo, doppione] : codiciDiAccesso()) {
        const QString nome = impostazione.nome.toString();
        // A code marked as doppione gets a field only where its setting already has a value, so an
        // unused one isn't offered. m_codici may therefore lack some of the names in
        // codiciDiAccesso, and code that goes through it can't count on finding them all.
        if (!doppione || !sessione().impostazioni(impostazione).isEmpty())
            codici.emplace_back(titolo, m_codici[nome] = segreto(u"txt"_s + nome));
    }
    return Fila{Colonna{Gruppo{u"Sicurezza avanzata", livello},
                        Gruppo{u"Unità Organizzative",
                               Modulo{{u"Inserire la data di partenza per la gestione delle UO", m_inizioUnita}}},
                        Spazio{}},
                Colonna{Gruppo{u"Codici di accesso", Modulo(codici)}, Spazio{}}};
}

} // namespace Protocollo
