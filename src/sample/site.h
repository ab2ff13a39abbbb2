#pragma once

#include "core/session.h"
#include "sample/people.h"
#include "sample/sample.h"

// The clerk who makes the register: her day is the one on which a thing happened, and she says yes to everything.
class Impiegata : public Dialogo
{
public:
    explicit Impiegata(QDate oggi) : m_oggi(oggi) { }
    void vaiA(QDate giorno) { m_oggi = giorno; }

    QDateTime adesso() const override { return QDateTime(m_oggi, QTime(10, 0)); }
    void mostra(const QString &, Icona, const QString &) override { }
    Risposta domanda(const QString &, const QString &, std::initializer_list<Risposta> risposte, Icona,
                     std::optional<Risposta>) override
    {
        return *risposte.begin();
    }
    std::optional<QString> chiediTesto(const QString &, const QString &, const QString &) override { return {}; }
    std::optional<QString> chiediPassword(const QString &, const QString &) override { return {}; }
    QString apriFile(const QString &, const QString &, const QString &) override { return {}; }
    QString chiediDoveSalvare(const QString &, const QString &, const QString &) override { return {}; }
    QString scegliCartella(const QString &, const QString &) override { return {}; }

private:
    QDate m_oggi;
};

// What will happen, day by day. Whoever enters something doesn't know yet what the days before it will have brought.
class Agenda
{
public:
    void il(QDate giorno, std::function<void()> cosa) { m_cose.emplace(giorno, std::move(cosa)); }
    void vivi(Impiegata &impiegata, QDate fino)
    {
        for (; !m_cose.empty() && m_cose.begin()->first <= fino; m_cose.erase(m_cose.begin())) {
            impiegata.vaiA(m_cose.begin()->first);
            m_cose.begin()->second();
        }
        impiegata.vaiA(fino);
    }

private:
    std::multimap<QDate, std::function<void()>> m_cose;
};

// What every part of the sample works with.
struct Cantiere
{
    QString protocollo(QDate giorno) { return u"%1/%2"_s.arg(++ultimoProtocollo).arg(giorno.year()); }

    const Sessione &sessione;
    Impiegata &impiegata;
    Database &db;
    const Edizione &edizione;
    const Misura &misura;
    Caso &caso;
    Anagrafe &anagrafe;
    Agenda agenda = {};
    int ultimoProtocollo = 0;
    int ultimaRicevuta = 0;
};

void aggiungiTabelle(Cantiere &cantiere);
// What people and the office do over the years: these fill the agenda.
void preparaIscritti(Cantiere &cantiere);
void preparaPraticanti(Cantiere &cantiere);
void preparaQuote(Cantiere &cantiere);
void preparaProtocollo(Cantiere &cantiere);
void preparaAutocertificazioni(Cantiere &cantiere);

// Once that has happened, in this order: each part finds the people of those before it.
void presentaDomande(Cantiere &cantiere); // that wait for the council
void aggiungiDettagli(Cantiere &cantiere);
void aggiungiArchiviProtocollo(Cantiere &cantiere);
void aggiungiDocumenti(Cantiere &cantiere);
void aggiungiAltriRegistri(Cantiere &cantiere); // external persons, bodies, work groups
void aggiungiAbilitazioni(Cantiere &cantiere); // courses, declared activities, the qualifying exam
void aggiungiStudi(Cantiere &cantiere); // practices, companies, fee notes
void aggiungiVariazioniInLinea(Cantiere &cantiere); // that wait for the review

// A mailing that waits for its labels; ID cards, their layout, and the identifiers that they carry.
void aggiungiEtichetteETesserini(const Sessione &sessione);
// Into the database of sent mail beside the register, unless that has accounts already.
void aggiungiPostaInviata(const Sessione &sessione);
