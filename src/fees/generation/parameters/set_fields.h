#pragma once

#include "core/editor.h"
#include "fees/common/fee_fields.h"
#include "fees/generation/parameters/split_keys.h"

namespace Quote {

// The "?" beside an amount; it says that amounts are net of the national share, unless it is given another text.
QPushButton *aiutoQuota(Dialogo &dialogo, int numero, const QString &testo = {});

// The boxes of a set. They can be written in only while it is new.
class CampiParametri
{
public:
    CampiParametri(const Sessione &sessione, Soggetti soggetti, Maschera &maschera);

    Elemento modulo();
    ParametriQuota proposti(int anno) const; // what a new set begins with
    void mostra(const ParametriQuota &parametri);
    ParametriQuota leggi() const; // refuses what is wrong or missing

private:
    // The new members, or the seniors.
    struct CampiAgevolazione
    {
        CampoCifre *dal;
        CampoCifre *al;
        CampoData *nascita;
        CampoImporto *importo;

        void mostra(const Agevolazione &agevolazione) const;
        Agevolazione leggi() const { return {dal->intero(), al->intero(), nascita->data(), importo->euro()}; }
    };

    template<class C> C *segui(C *campo) const { return m_maschera.inInserimento(campo); }
    Elemento conAiuto(CampoImporto *importo, int numero, const QString &testo = {}) const;
    CampiAgevolazione nuovaAgevolazione(const QString &gruppo, const QString &suffisso, const QString &suggerimento);
    CampoSpunta *casella(Criterio criterio, const QString &nome, const QString &testo);
    Elemento caselle();
    Elemento agevolazioni();
    Elemento abilitazione();
    void mostraCriteri(const Criteri &criteri);
    void confermaAnniAbilitazione() const;

    const Sessione &m_sessione;
    const Soggetti m_soggetti;
    Maschera &m_maschera;
    Criteri m_criteri;
    std::map<Criterio, CampoSpunta *> m_caselle;
    CampoCifre *m_anno = segui(new CampoCifre(u"quotanno"_s));
    CampoLista *m_tipo = segui(conNome(u"Tipo"_s, new CampoLista));
    CampiAlbo m_albo;
    CampoImporto *m_unica = segui(new CampoImporto(u"txtQuotaUnica"_s));
    CampoImporto *m_ridotta = segui(new CampoImporto(u"txtQuotaRidotta"_s));
    CampoImporto *m_principale = segui(new CampoImporto(u"txtTuttiQuota"_s));
    CampiAgevolazione m_nuovi;
    CampiAgevolazione m_senior;
    CampoImporto *m_principaleAbilitati = segui(new CampoImporto(u"txtTuttiQuota1"_s));
    CampoCifre *m_iscrittiDal = segui(new CampoCifre(u"mskPrimaIscr"_s));
    CampoCifre *m_entroAnni = segui(new CampoCifre(u"mskAbilitazione"_s, 2));
    CampoImporto *m_ridottaAbilitati = segui(new CampoImporto(u"txtQuota1"_s));
    CampoCifre *m_anniLaurea = segui(new CampoCifre(u"mskAnniLaurea"_s, 2));
    CampoImporto *m_posta = segui(new CampoImporto(u"txtMaggiorazionePosta"_s));
    std::map<Modello, QWidget *> m_riquadri; // each model's own boxes
};

} // namespace Quote
