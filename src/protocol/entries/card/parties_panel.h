#pragma once

#include "protocol/service/entry.h"
#include "protocol/service/party_choice.h"
#include "ui/fields.h"

namespace Protocollo {

// The sender or the recipients of an entry.
class PannelloMittDest : public QGroupBox
{
public:
    PannelloMittDest(Finestra &finestra, const QString &tipo);

    void mostra(const Voce &voce);
    void completa(Voce &voce) const;
    // While an entry is modified its party stays locked, unless the user has the code.
    void adatta(bool scrive, bool sbloccata);

protected:
    void showEvent(QShowEvent *) override;

private:
    bool libera() const { return m_senzaCorrispondenti && m_scelto.tipo.isEmpty(); } // the party is typed
    void scegli();
    void AggiungiMittDest(const QList<Corrispondente> &parti);
    void elencaNomi();
    void SvuotaMittDest();
    void eliminaSelezionato();
    void cambiaListaManuale(bool manuale);
    void aggiorna();

    Finestra &m_finestra;
    const QString m_tipo;
    const bool m_senzaCorrispondenti;
    bool m_scrive = false;
    bool m_sbloccata = false;
    Corrispondente m_scelto;
    QList<Corrispondente> m_parti; // the rows of m_elenco, once the panel is in view
    BarraScelte *m_classe;
    QPushButton *m_scegli;
    QPushButton *m_elimina;
    QPushButton *m_svuota;
    QListWidget *m_elenco = conNome(u"grdMittDest"_s, new QListWidget);
    CampoTesto *m_nome = conNome(u"v_lblDenominazione"_s, new CampoTesto(255));
    CampoTesto *m_attenzione = conNome(u"v_lblCA"_s, new CampoTesto);
    CampoSpunta *m_manuale = conNome(u"chkListaManuale"_s, new CampoSpunta(u"Lista manuale"_s));
    CampoSpunta *m_esame = conNome(u"chkEsame"_s, new CampoSpunta(u"Aggiorna Esame di Abilitazione"_s));
};

} // namespace Protocollo
