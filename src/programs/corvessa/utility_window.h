/*
 * Declares a tool window for maintaining the database: backup, restore, compaction and repair. An
 * operation is a function that takes a Manutenzione and returns a list of results, so one run can
 * report several outcomes, each a success flag with its text. The labels, the list and the buttons
 * are built by the member initializers, before the constructor's body runs.
 */
#pragma once

#include "core/tool_window.h"
#include "programs/corvessa/upkeep.h"

// The database utility. When the office program has started it, it starts that again as it closes.
class frmCorvessa : public FinestraDiServizio
{
public:
    frmCorvessa(const DatiUtilita &dati, Dialogo &dialogo);

    void done(int esito) override;

private:
    struct Esito
    {
        bool riuscito;
        QString testo;
    };
    using Esiti = std::vector<Esito>;
    using Operazione = std::function<Esiti(Manutenzione &)>;

    static Esito esitoDelRipristino(bool riuscito);
    void AggiornaElencoBackup();
    void opera(const QString &stato, const Operazione &operazione);
    void backup();
    void RipristinaScelto();
    void ripristinaAltroFile();
    void RipristinaBackup(const QString &backup);
    void compatta();
    void ripara();
    void mostraLog(const QString &FileName);

    const DatiUtilita m_dati;
    std::vector<Backup> m_backup;
    QLabel *m_attendere = conNome(u"lbl2"_s, new Scritta(u"Attendere..."_s));
    QLabel *m_stato = conNome(u"lbl1"_s, new Scritta);
    QListWidget *m_elenco = conNome(u"lst1"_s, new QListWidget);
    QPushButton *m_ripristina = pulsante(u"cmdAvvia"_s, u"R&ipristina Backup"_s, [this] { RipristinaScelto(); });
    // Starts null, unlike the widgets around it, so it must be assigned before anything uses it.
    QWidget *m_comandi = nullptr;
    QPushButton *m_annulla = pulsante(u"cmdAnnulla"_s, u"&Annulla"_s, [this] { close(); });
};
