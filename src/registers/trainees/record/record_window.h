/*
 * Declares the window that shows and edits one trainee. One group of methods creates the controls,
 * the other loads, checks and saves, and they meet in the fields below. m_maschera calls the
 * second group through the rules built by regole().
 */
#pragma once

#include "core/editor.h"
#include "registers/common/people/person_fields.h"
#include "registers/common/people/record_commands.h"
#include "registers/trainees/record/record.h"
#include "registers/trainees/supervisor/supervisor_panel.h"

// The record of one trainee, and the way to everything else about him. Opened with his key; comes back confirmed when
// something was saved.
class frm12 : public Finestra
{
public:
    frm12(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

private:
    // record_form.cpp: the controls
    CampoTesto *testo(const char16_t *nome, const char16_t *colonna, bool maiuscole = true);
    CampoData *data(const char16_t *nome, const char16_t *colonna, const QString &seErrata = {});
    CampoSpunta *spunta(const QString &nome, const QString &colonna, const QString &testo);
    Elemento anagrafica();
    Elemento registro();
    Elemento altreInformazioni();
    Elemento cassa();
    Elemento certificati();
    QWidget *comandi();
    void preparaMenu();

    // record_window.cpp: what they do
    Maschera::Regole regole();
    void CaricaPraticante();
    void adatta();
    void apri(const ComandoScheda &comando);
    void controllaSesso() const;
    void controllaDate() const;
    void controllaCodice();
    void SalvaScheda();
    // The column must have been created with data(), since the field is fetched as a CampoData.
    CampoData *casellaData(const QString &colonna) const { return m_campi.campo<CampoData>(colonna); }

    // The record as last read, without the defaults and the computed date put on screen.
    Record m_praticante;
    Praticanti::Situazione m_situazione;
    CampiTabella m_campi;
    // Empty until anagrafica() has made the boxes it works on.
    std::optional<CampiPersona> m_persona;
    Praticanti::RiquadroProfessionista *m_professionista;
    // Must stay declared after m_campi and m_professionista: members are built in this order, and
    // regole() already uses both.
    Maschera m_maschera;

    // Null until the page builders have run.
    QGroupBox *m_registro = nullptr;
    QGroupBox *m_certificato = nullptr;
    QWidget *m_comandi = nullptr;
    // These labels are created before the constructor's body, so the page builders can place them.
    QLabel *m_numero = conNome(u"iiscr"_s, new Scritta);
    QLabel *m_stato = conNome(u"statoc"_s, new Scritta);
    QLabel *m_formativi = conNome(u"eventi_formativi"_s, new Scritta);
    QLabel *m_foto = conNome(u"picFoto"_s, new QLabel);
};
