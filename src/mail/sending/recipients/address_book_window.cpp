#include "core/window.h"
#include "mail/sending/recipients/address_files.h"
#include "ui/fields.h"
#include "ui/grid_values.h"

namespace {

using Contatti = QList<Posta::Indirizzo>;

class GrigliaContatti : public Griglia
{
public:
    GrigliaContatti() : Griglia({{u"nome"_s, u"Destinatario"_s, 40}, {u"indirizzo"_s, u"e-mail"_s, 44}})
    {
        setSelectionMode(ExtendedSelection);
    }

    void mostra(Database &db, const Contatti &contatti)
    {
        QList<QVariantList> righe;
        for (const auto &[nome, indirizzo] : contatti)
            righe << QVariantList{nome, indirizzo};
        mostraValori(*this, db, righe);
    }

    Contatti contatti(const QList<int> &righe) const
    {
        Contatti scelti;
        for (const int riga : righe) {
            if (riga >= 0)
                scelti << Posta::Indirizzo{modello()->record(riga).testo(u"nome"),
                                           modello()->record(riga).testo(u"indirizzo")};
        }
        return scelti;
    }
};

// The contacts that this workstation's mail program has exported. Hands back the chosen ones.
class frmRubrica : public Finestra
{
public:
    frmRubrica(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void scegliFile();
    void filtra();
    void conferma();

    Contatti m_rubrica;
    CampoTesto *m_cerca = conNome(u"txtCerca"_s, new CampoTesto);
    GrigliaContatti *m_griglia = conNome(u"dbgRubrica"_s, new GrigliaContatti);
};

// Hands back the contacts to add to the opener's list, confirmed when there are some.
class frmAggiungiDestinatari : public Finestra
{
public:
    frmAggiungiDestinatari(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    void apriRubrica();
    void togli(const Contatti &contatti);
    void conferma();

    Contatti m_scelti;
    GrigliaContatti *m_griglia = conNome(u"Grid1"_s, new GrigliaContatti);
};

const Catalogo::Voce<frmRubrica> voceRubrica(u"frmRubrica", Area::Libera);
const Catalogo::Voce<frmAggiungiDestinatari> voceDestinatari(u"frmAggiungiDestinatari", Area::Libera);

const QString fileRubrica = u"Mail/Rubrica"_s;

frmRubrica::frmRubrica(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Rubrica e-mail"_s);
    disponi(this,
            Colonna{Modulo{{u"C&erca", m_cerca}}, m_griglia,
                    Pulsanti{{pulsante(u"cmdFile"_s, u"Scegli il &file della rubrica"_s, [this] { scegliFile(); })},
                             {pulsante(u"cmdConferma"_s, u"&Conferma"_s, [this] { conferma(); }), uscita()}}});
    quando(m_cerca, &QLineEdit::textChanged, [this] { filtra(); });
    quando(m_griglia, &Griglia::scelta, [this] { conferma(); });
    if (const QString file = QSettings().value(fileRubrica).toString(); QFileInfo(file).isFile())
        tenta([&] { m_rubrica = Spedizione::leggiRubrica(file); });
    m_cerca->setPlaceholderText(m_rubrica.isEmpty() ? u"Scegliere prima il file dei contatti esportati in CSV"_s
                                                    : QString());
    if (!m_rubrica.isEmpty())
        filtra();
}

void frmRubrica::scegliFile()
{
    const QString file =
        dialogo().apriFile(u"Contatti esportati dal programma di posta"_s, {}, u"File di Testo CSV (*.csv)"_s);
    proseguiSe(!file.isEmpty());
    m_rubrica = Spedizione::leggiRubrica(file);
    QSettings().setValue(fileRubrica, file);
    m_cerca->setPlaceholderText({});
    filtra();
}

void frmRubrica::filtra()
{
    Contatti trovati = m_rubrica;
    trovati.removeIf([cercato = m_cerca->testo()](const Posta::Indirizzo &contatto) {
        return !contatto.testo().contains(cercato, Qt::CaseInsensitive);
    });
    m_griglia->mostra(db(), trovati);
}

void frmRubrica::conferma()
{
    m_esito.dati = m_griglia->contatti(m_griglia->selezionate());
    m_esito.confermato = true;
    accept();
}

frmAggiungiDestinatari::frmAggiungiDestinatari(const Sessione &sessione, const Passaggio &apertura, QWidget *padre)
    : Finestra(sessione, apertura, padre)
{
    setWindowTitle(u"Rubrica"_s);
    m_griglia->setContextMenuPolicy(Qt::ActionsContextMenu);
    m_griglia->addActions({azione(u"mnuEliminaRiga"_s, u"&Elimina riga"_s,
                                  [this] { togli(m_griglia->contatti({m_griglia->rigaCorrente()})); }),
                           azione(u"mnuEliminaSelezionate"_s, u"&Elimina righe selezionate"_s,
                                  [this] { togli(m_griglia->contatti(m_griglia->selezionate())); }),
                           azione(u"mnuSvuota"_s, u"&Svuota l'elenco "_s, [this] { togli(Contatti(m_scelti)); })});
    disponi(this, Colonna{Gruppo{u"Elenco Destinatari", m_griglia},
                          Pulsanti{{pulsante(u"cmdRubrica"_s, u"Apri &Rubrica e-mail"_s, [this] { apriRubrica(); })},
                                   {pulsante(u"cmdAggiungi"_s, u"&Esci e aggiorna"_s, [this] { conferma(); }),
                                    uscita(u"cmdOK"_s, u"Esci &senza aggiornare"_s)}}});
}

void frmAggiungiDestinatari::apriRubrica()
{
    const Passaggio scelta = Catalogo::apri(sessione(), u"frmRubrica"_s, {}, this);
    for (const Posta::Indirizzo &contatto : scelta.dati.comeOVuoto<Contatti>()) {
        if (!m_scelti.contains(contatto))
            m_scelti << contatto;
    }
    m_griglia->mostra(db(), m_scelti);
}

void frmAggiungiDestinatari::togli(const Contatti &contatti)
{
    for (const Posta::Indirizzo &contatto : contatti)
        m_scelti.removeOne(contatto);
    m_griglia->mostra(db(), m_scelti);
}

void frmAggiungiDestinatari::conferma()
{
    m_esito.dati = m_scelti;
    m_esito.confermato = !m_scelti.isEmpty();
    accept();
}

} // namespace
