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
    QString salvaFile(const QString &, const QString &, const QString &) override { return {}; }
    QString scegliCartella(const QString &, const QString &) override { return {}; }

private:
    QDate m_oggi;
};

// What every part of the sample works with.
struct Cantiere
{
    const Sessione &sessione;
    Impiegata &impiegata;
    Database &db;
    const Edizione &edizione;
    const Misura &misura;
    Caso &caso;
    Anagrafe &anagrafe;
};

// In this order: each part finds the people of those before it.
void aggiungiTabelle(Cantiere &cantiere);
void aggiungiIscritti(Cantiere &cantiere);
void aggiungiDettagli(Cantiere &cantiere);
void aggiungiPraticanti(Cantiere &cantiere);
void aggiungiQuote(Cantiere &cantiere);
void aggiungiProtocollo(Cantiere &cantiere);
void aggiungiArchiviProtocollo(Cantiere &cantiere);
void aggiungiDocumenti(Cantiere &cantiere);
void aggiungiAltriRegistri(Cantiere &cantiere); // external persons, bodies, work groups
void aggiungiAbilitazioni(Cantiere &cantiere); // courses, declared activities, the qualifying exam
void aggiungiStudi(Cantiere &cantiere); // practices, companies, fee notes
void aggiungiVariazioniInLinea(Cantiere &cantiere); // that wait for the review
void aggiungiAutocertificazioni(Cantiere &cantiere);

// The files of those documents, and attachments for the newest entries, beside the folder of the database.
void scriviDocumenti(Database &db);
// A mailing that waits for its labels; ID cards, their layout, and the identifiers that they carry.
void aggiungiEtichetteETesserini(Database &db, QDate oggi);
// Into the database of sent mail beside the register, unless that has accounts already.
void aggiungiPostaInviata(Database &registro, QDate oggi);
