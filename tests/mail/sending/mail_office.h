/*
 * Adds to the test register an open mail database and the current recipient list, with short ways
 * to create accounts, files and recipients and to read back a column or the lists set aside. A
 * test fills it through these and then works on the session it inherits.
 */
#pragma once

#include "mail/sender/queue.h"
#include "mail/sender/sent_mail.h"
#include "support/mail_server.h"
#include "support/test_register.h"

// A register whose office sends mail.
struct UfficioPosta : RegistroProva
{
    explicit UfficioPosta(const QString &edizione = u"TESSAVORNE"_s) : RegistroProva(edizione) { }

    // The entries of altro win over those of valori. The mail database stays open as long as the
    // object, so the key is that of this insert.
    int account(QVariantMap valori, const QVariantMap &altro = {})
    {
        valori.insert(altro);
        posta->inserisci(u"Account"_s, valori);
        return int(posta->ultimaChiave());
    }
    QString file(const QString &nome, const QByteArray &contenuto) const
    {
        return Posta::Allegato{.nome = nome, .dati = contenuto}.salvaIn(sessione.cartelle.padre());
    }
    static QStringList colonna(Database &db, const QString &sql)
    {
        QStringList valori;
        for (const Riga &riga : db.righe(sql))
            valori << riga.testo(0);
        return valori;
    }
    QStringList colonna(const QString &sql) { return colonna(db, sql); }
    // Asks the mail database, where colonna with the same argument asks the register.
    QStringList inviata(const QString &sql) { return colonna(*posta, sql); }
    // Somebody without a record, called like his address.
    static Spedizione::Destinatario libero(const QString &indirizzo, QChar canale = Spedizione::Canale::Email)
    {
        return {
            .classe = u"X"_s, .id = 1, .nome = indirizzo.section(u'@', 0, 0), .canale = canale, .indirizzo = indirizzo};
    }

    // The lists that were set aside, newest first.
    std::vector<Spedizione::Coda> recenti(Spedizione::Coda::Tabella tabella = Spedizione::Coda::tmpMailFax)
    {
        const Condizione sql = Spedizione::Coda(sessione, tabella).recenti();
        std::vector<Spedizione::Coda> elenchi;
        for (const Record &riga : db.tutte(sql.testo, sql.valori))
            elenchi.emplace_back(sessione, tabella, riga.lungo(u"ID"));
        return elenchi;
    }

    // ApriDB needs the session, which the base class has built by this point. Both members are
    // destroyed before it, so neither outlives the session.
    const std::unique_ptr<Database> posta = Spedizione::ApriDB(sessione);
    Spedizione::Coda coda{sessione};
};
