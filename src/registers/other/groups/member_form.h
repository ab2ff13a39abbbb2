#pragma once

#include "core/editor.h"
#include "registers/lists/choosers.h"
#include "registers/other/groups/members.h"

class RiquadroIndirizzo;

inline CampoTesto *daLeggere(const QString &nome, int dimensione = 0)
{
    auto *campo = conNome(nome, new CampoTesto(dimensione));
    campo->soloLettura(true);
    return campo;
}

// One member of a group, practice or company: who he is, as his own register has him, and his role here. See
// Componenti::Appartenenza for what it takes.
class FinestraComponente : public Finestra
{
protected:
    FinestraComponente(const Sessione &sessione, const Passaggio &apertura, QWidget *padre, const QString &titolo);

    static const Comandi comandi; // the editor's
    void componi(Maschera &maschera, const Elemento &ruolo, const Elemento &altro = Spazio{});
    void mostraPersona(const Componenti::Scheda &sua);
    // Somebody found in the register of one of these classes. It declines when the user gives up.
    Componenti::Componente scegli(const ClassiOfferte &classi, const QString &operazione);

    const Componenti::Appartenenza m_proprietario;
    Componenti::Componente m_chi; // without a key, nobody
    QLabel *m_tipo = new Scritta;

private:
    QLabel *m_nome = conNome(u"fld_ds_nome"_s, new Scritta);
    CampoTesto *m_email = daLeggere(u"email"_s);
    CampoTesto *m_pec = daLeggere(u"pec"_s);
    RiquadroIndirizzo *m_primo;
    RiquadroIndirizzo *m_secondo;
};
