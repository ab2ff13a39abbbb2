#pragma once

#include "core/window.h"
#include "prints/lists/list_period.h"
#include "ui/fields.h"

// What the windows of the classic lists share: register, status, period, letters, order and where the pages go.
class FinestraStampa : public Finestra
{
protected:
    using Scelte = std::vector<std::pair<QString, QString>>;
    static Scelte statiIscritti();
    static Scelte ordini(int quanti); // the codes count from 0

    FinestraStampa(const Sessione &sessione, const Passaggio &apertura, QWidget *padre, const Scelte &stati,
                   const Scelte &ordini);

    // Lays the window out under its own first line; the last control stands under the orders.
    void componi(const Elemento &primaRiga, const Elemento &sottoOrdini = Spazio{});
    virtual void stampa() = 0; // there is at least one day
    void manda(const Report &report);

    int nrAlbo() const { return m_albo->codice().toInt(); } // 0 all
    QString StatoScelto() const { return m_stato->valore().toString(); }
    PeriodoLista periodo() const { return {m_dal->data(), m_al->data()}; }
    Iniziali iniziali() const { return {m_dalla->testo(), m_alla->testo()}; }

    CampoOpzioni *m_stato;
    CampoData *m_dal = conNome(u"dataiscrizione2"_s, new CampoData);
    CampoData *m_al = conNome(u"DataIscrizione"_s, new CampoData);
    CampoOpzioni *m_ordine;
    CampoSpunta *m_anteprima = conNome(u"Video"_s, new CampoSpunta(u"Anteprima di stampa"_s));
    QGroupBox *m_riquadroAlbo = nullptr;
    QGroupBox *m_ordinamento = nullptr;
    QGroupBox *m_filtro = nullptr;

private:
    void scegliAlbi();
    void scegliLettere();
    void scegliStato();

    CampoLista *m_albo = conNome(u"anagrafiche"_s, new CampoLista);
    CampoSpunta *m_tuttiAlbi = conNome(u"Checkana"_s, new CampoSpunta(u"Tutti"_s));
    CampoTesto *m_dalla;
    CampoTesto *m_alla;
    CampoSpunta *m_tutteLettere = conNome(u"selez"_s, new CampoSpunta(u"Tutti"_s));
};

// A box for one capital letter.
CampoTesto *campoLettera(const QString &nome);
