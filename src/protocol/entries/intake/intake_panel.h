#pragma once

#include "core/window.h"
#include "protocol/entries/intake/waiting_mail.h"
#include "protocol/service/entry_key.h"
#include "ui/fields.h"
#include "ui/grid.h"

namespace Protocollo {

// The messages of the intake folder or of a mailbox. Nothing is ever changed on the server.
class PannelloPosta : public QGroupBox
{
public:
    struct Azioni
    {
        std::function<void(const QString &nome, const QByteArray &eml)> registra; // throws unless an entry is begun
        std::function<void()> cambiato; // it was shown or closed
    };
    PannelloPosta(Finestra &finestra, const QString &tipo, const Azioni &azioni);

    void apriCartella();
    void apriServer();
    void chiudi();
    // The entry that was begun from one of its rows is saved, or given up.
    void registrato(const Chiave &chiave, const QStringList &allegati);
    void lascia();

private:
    bool dalServer() const { return m_cartella.isEmpty(); }
    void apri();
    void mostra(const PostaInAttesa &posta);
    void elenca();
    void cambiaAccount();
    QString cartellaRicordata() const; // its place among the settings of this workstation
    Posta::Imap casella() const;
    QVariant scelto() const;
    QString nomeEml(const QVariant &chiave) const;
    QByteArray eml(const QVariant &chiave) const;
    void registra();
    void visualizza();
    void elimina();

    Finestra &m_finestra;
    const QString m_tipo;
    const Azioni m_azioni;
    QString m_cartella; // of the files
    QString m_elencata; // the folder on the server that the rows are of
    QVariant m_preso;
    Griglia *m_elenco = conNome(u"lstvElencoEmail"_s, new Griglia);
    CampoLista *m_account = conNome(u"cmbElencoIMAP"_s, new CampoLista);
    CampoLista *m_cartelle = conNome(u"cmbCartelle"_s, new CampoLista);
    CampoData *m_dal = conNome(u"mskEmailDal"_s, new CampoData);
    QWidget *m_server = nullptr; // those three
    QPushButton *m_elimina;
};

} // namespace Protocollo
