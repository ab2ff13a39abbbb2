#pragma once

#include "protocol/entries/list/entry_query.h"
#include "protocol/service/party_choice.h"
#include "ui/fields.h"

namespace Protocollo {

// The criteria of the search.
class PannelloRicerca : public QWidget
{
public:
    PannelloRicerca(Finestra &finestra, const QString &tipo, const std::function<void()> &cerca);

    Criteri criteri(); // for a new search
    // "Ricerca Numero" leaves here what it has searched, until the whole list is shown or something else is searched.
    void scriviNumero(int anno, int numero);
    void dimenticaNumero();
    void preimposta(const Criteri &criteri, const QString &nominativo); // the destination can't be changed afterwards
    void NuoveNotifiche(int quante);
    QPushButton *comando() const { return m_cerca; }

private:
    Elemento parametri();
    Elemento destinazione();
    Elemento argomenti();
    Elemento notifiche();
    void cambiaClasse();
    void scegliDestinazione();
    QVariantList argomentiScelti() const;
    Criteri letti() const;
    QStringList numeri() const; // as the four boxes of years and numbers have them

    Finestra &m_finestra;
    const QString m_tipo;
    const QString m_ruolo = m_tipo == u"OUT" ? u"Destinazione"_s : u"Mittente"_s;
    Corrispondente m_destinazione;
    Criteri m_preimpostati; // but for years and numbers
    QStringList m_numeroCercato;
    CampoTesto *m_riferimento = conNome(u"mskNumRif"_s, new CampoTesto(16));
    CampoTesto *m_archivio = conNome(u"mskArchivio"_s, new CampoTesto(16));
    CampoTesto *m_oggetto = conNome(u"txtOggetto"_s, new CampoTesto);
    CampoTesto *m_parola = conNome(u"txtDenominazioneR"_s, new CampoTesto);
    CampoTesto *m_codiceFiscale = conNome(u"txtCodiceFiscaleR"_s, new CampoTesto(16));
    CampoLista *m_unita = conNome(u"cmbUoR"_s, new CampoLista);
    CampoData *m_dal = conNome(u"mskDataProtDal"_s, new CampoData);
    CampoData *m_al = conNome(u"mskDataProtAl"_s, new CampoData);
    CampoTesto *m_annoDal = conNome(u"mskAnnoProtDal"_s, new CampoTesto(4));
    CampoTesto *m_annoAl = conNome(u"mskAnnoProtAl"_s, new CampoTesto(4));
    CampoTesto *m_numeroDal = conNome(u"mskIdProtDal"_s, new CampoTesto(7));
    CampoTesto *m_numeroAl = conNome(u"mskIdProtAl"_s, new CampoTesto(7));
    BarraScelte *m_classe = nullptr;
    QGroupBox *m_riquadro = nullptr; // of the destination
    CampoTesto *m_nome = conNome(u"v_lblDenominazioneR"_s, new CampoTesto);
    CampoTesto *m_attenzione = conNome(u"v_lblCAR"_s, new CampoTesto);
    CampoSpunta *m_senzaListe = conNome(u"chkNoListe"_s, new CampoSpunta(u"Escludi ricerca in Liste"_s));
    QListWidget *m_lista = nullptr; // of the topics; or
    QTreeWidget *m_albero = nullptr;
    CampoSpunta *m_daVisionare = conNome(u"chkDaVisionare"_s, new CampoSpunta(u"Protocolli da visionare"_s));
    CampoSpunta *m_visionati = conNome(u"chkVisionati"_s, new CampoSpunta(u"Protocolli visionati"_s));
    QPushButton *m_cerca;
};

} // namespace Protocollo
