/*
 * Joins search fields, a result grid and a preview panel in one widget. The page owns the database
 * that the grid reads from, which dictates the order in which they are destroyed.
 */
#pragma once

#include "core/window.h"
#include "mail/sending/archive/search.h"
#include "mail/sending/message/html_field.h"
#include "ui/fields.h"
#include "ui/grid.h"

namespace Spedizione {

// Searches the sent mail in its database, and shows the archived message of the current row.
class PaginaInviati : public QWidget
{
public:
    PaginaInviati(Finestra &finestra, std::unique_ptr<Database> posta);
    ~PaginaInviati() override { delete m_griglia; } // before its database, of which it reads to the last

private:
    RicercaInviati ricerca() const;
    void cerca();
    void esporta();
    void mostraRiga();
    void MostraMessaggioInviato(const QString &percorso);
    void apriAllegato();
    void apriEml();

    Finestra &m_finestra;
    // Members are destroyed before QWidget deletes its children, so the grid would outlive this
    // without the delete in the destructor.
    const std::unique_ptr<Database> m_posta;
    CampoTesto *m_nome = conNome(u"txtRicNome"_s, new CampoTesto);
    CampoTesto *m_oggetto = conNome(u"txtRicOggetto"_s, new CampoTesto);
    CampoSpunta *m_nelContenuto = conNome(u"chkRicContenuto"_s, new CampoSpunta(u"Cerca anche nel contenuto"_s));
    CampoData *m_dal = conNome(u"txtDataDa"_s, new CampoData);
    CampoData *m_al = conNome(u"txtDataA"_s, new CampoData);
    QPushButton *m_esporta;
    Griglia *m_griglia;
    Scritta *m_da = conNome(u"lblMittente"_s, new Scritta);
    Scritta *m_a = conNome(u"lblDestinatario"_s, new Scritta);
    Scritta *m_titolo = conNome(u"lblOggetto"_s, new Scritta);
    QListWidget *m_allegati = conNome(u"lstRicAllegati"_s, new QListWidget);
    CampoHtml *m_testo = conNome(u"webRic"_s, new CampoHtml);
    QWidget *m_pannello;

    // The message on show, or empty when there is none; mostraRiga() compares paths with it to
    // avoid a second reading.
    QString m_file;
    // Goes with m_file and isn't cleared along with it, so it counts only while m_file isn't
    // empty.
    Posta::Messaggio m_messaggio;
};

} // namespace Spedizione
