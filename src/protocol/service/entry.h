#pragma once

#include "protocol/service/parties.h"

namespace Protocollo {

inline const Corrispondente listaManuale{u"L"_s, -1};

// An entry as a value: what the user types, what an intake proposes, what the register holds.
struct Voce
{
    Chiave chiave; // a new one has a number only when it was typed, catching up
    bool nuova = true;

    QDate dt_protocollo;
    QDate dt_ricev_sped;
    QDate dt_riferimento;
    QString Riferimento;
    QString note; // the subject
    QString archivio;
    QString custom;
    QString fonte; // internal entries only
    QString note_ext; // annotations; never of internal ones
    QVariant mezzo_sped;
    QVariant id_uo;
    QList<int> fascicoli;
    QList<int> argomenti;

    Corrispondente corrispondente; // without a letter the party is free text
    QString mittdest_ext;
    QList<Corrispondente> componenti; // of a list, as they were when it was chosen

    QString id_origine; // of the message or file that it was taken from
    Corrispondente copiaPer; // the one party that this copy of the message is for: the others have theirs
    QString giaRegistrata; // the entry that has this origin too, as the user knows
    bool aggiornaEsame = false; // the letter is a trainee's application for the exam

    // What the register says of a saved one.
    bool annullato = false;
    bool allegati = false;
    bool Image = false;
    QString emergenza;
    QString cd_utente;
    QString Username;
    QDateTime dataora;

    static Voce diOggi(const Sessione &sessione, const QString &tipo);
    static Voce leggi(const Sessione &sessione, const Chiave &chiave); // refuses one that is gone

    // The columns from dt_protocollo to id_uo that its register has, as the database keeps them.
    QVariantMap colonne() const;
    void imposta(const QVariantMap &colonne);

    bool conLista() const { return corrispondente.tipo == u"L" && !chiave.interno(); }
    QList<Corrispondente> parti() const; // the list's members, or the one party
    void aggiungiParte(const Corrispondente &parte); // a second one makes it the manual list
};

// The key under which an entry is locked while somebody changes it.
QString chiaveBlocco(const Chiave &chiave);

// The lines of the change log, each with its line end; empty when nothing differs.
QString PreparaModifiche(const Sessione &sessione, const Voce &prima, const Voce &dopo, const QString &allegati = {});

} // namespace Protocollo
