#pragma once

#include "core/window.h"
#include "ui/fields.h"

namespace Praticanti {

// The boxes of the place where a trainee practises, and the search for his supervisor.
class RiquadroProfessionista : public QGroupBox
{
public:
    RiquadroProfessionista(Finestra &finestra, const Sessione &sessione);

    CampiTabella &campi() { return m_campi; }
    CampiTabella &fuoriTabella() { return m_altri; } // boxes that stand for no column as they are
    void mostra(const Record &praticante);
    void adatta(bool inModifica);

    QVariantMap cambiate() const; // columns of praticante
    bool altraPersona() const; // not only another address
    void confermaScelta() const; // asks about one who is cancelled or has too many trainees

private:
    QVariantMap colonne() const;
    CampoTesto *testo(const char16_t *nome, const char16_t *colonna);
    void riempi(const QVariantMap &valori);
    void disponiNome(bool studio);
    void cambiaLuogo();
    void cambiaGenere();
    void cerca();

    const Sessione &m_sessione;
    CampiTabella m_campi;
    CampiTabella m_altri;
    QVariantMap m_mostrate;
    int m_cdMatr = 0; // the trainee
    int m_nrAlbo = 0; // of a member
    int m_chiave = 0; // of a member or an external person who was picked
    bool m_inModifica = false;
    bool m_proposto = false; // nobody is entered yet: the boxes of a professional are offered

    CampoSpunta *m_studio;
    CampoSpunta *m_esterno;
    CampoNumero *m_numero;
    CampoData *m_iscrizione;
    QPushButton *m_cerca;
    QLabel *m_nomeRegistro = conNome(u"lalbo1"_s, new Scritta);
    QWidget *m_registro;
};

} // namespace Praticanti
