/*
 * Provides the read-only boxes for looking at a person's addresses. The constructor of
 * RiquadroIndirizzo collects its boxes in m_caselle, and mostra later fills them by position, so
 * the order in which they are created is the contract between the two.
 */
#pragma once

#include "registers/common/places/address_check.h"
#include "registers/other/groups/members.h"
#include "ui/layout.h"

inline CampoTesto *daLeggere(const QString &nome, int dimensione = 0)
{
    auto *campo = conNome(nome, new CampoTesto(dimensione));
    campo->soloLettura(true);
    return campo;
}

// One of the person's two addresses, only to look at.
class RiquadroIndirizzo : public QGroupBox
{
public:
    // posto ends the object names: with 1 the boxes are indirizzo1, cap1 and so on. The order of
    // creation is street, postcode, town, province, telephone, fax, and dati must follow it.
    RiquadroIndirizzo(const Sessione &sessione, int posto, const QString &nomeAvviso)
    {
        const auto casella = [&](const QString &nome, int dimensione = 0) {
            return m_caselle.emplace_back(daLeggere(nome + QString::number(posto), dimensione));
        };
        CampoTesto *via = casella(u"indirizzo"_s);
        CampoTesto *cap = casella(u"cap"_s, 5);
        CampoTesto *comune = casella(u"comune"_s);
        CampoTesto *provincia = casella(u"provincia"_s, 2);
        m_avviso = conNome(nomeAvviso, new AvvisoIndirizzo(sessione, cap, comune, provincia));
        conNome(u"Option3D2%1"_s.arg(posto), m_invio)->setEnabled(false);
        // Qt does not let code uncheck the checked button of an exclusive group, so without this
        // mostra could not clear the mark for the next person.
        m_invio->setAutoExclusive(false);
        disponi(this, Colonna{Modulo{{u"Indirizzo", via},
                                     {u"Comune", comune},
                                     {u"C.A.P.", Fila{cap, etichetta(u"Prov."_s), provincia, m_avviso, Spazio{}}},
                                     {u"Telefono", casella(u"telefono"_s)},
                                     {u"Fax", casella(u"fax"_s)}},
                              m_invio});
    }

    void mostra(const Componenti::Scheda::Indirizzo &indirizzo)
    {
        setTitle(indirizzo.titolo.isEmpty() ? u"Recapito"_s : indirizzo.titolo);
        // A position that dati lacks yields an empty value, which wipes what the previous address
        // left in the box.
        for (int i = 0; i < m_caselle.size(); ++i)
            m_caselle[i]->imposta(indirizzo.dati.value(i));
        m_invio->setChecked(indirizzo.corrispondenza);
        m_avviso->mostrato();
    }
    void conInvio(bool si) { m_invio->setVisible(si); } // a body has but one address

private:
    QList<CampoTesto *> m_caselle;
    AvvisoIndirizzo *m_avviso;
    QRadioButton *m_invio = new QRadioButton(u"Invio corrispondenza"_s);
};
