#pragma once

#include "core/session.h"
#include "platform/pdf/pdf_stamp.h"
#include "protocol/service/entry_key.h"

// The protocol's mark on the attachments of an entry.
namespace Protocollo {

// The setting ProtocolloSegnatura: "T|6|8|N|0|A".
struct ParametriSegnatura
{
    QString modo; // N a note, T a line of text, M the MicroREI scanner, empty none
    int orizzontale = 1; // of the note, in centimetres
    int verticale = 1;
    int posizione = 1; // of the line: a Pdf::Posizione
    int corpo = 8;
    QString eml; // S: messages too
    bool sovrascrivi = false; // every save stamps all attachments anew
    QString aggiunta; // A topics, U unit, D a fixed text

    static ParametriSegnatura leggi(const QString &valore);
    bool validi() const;
};

// What a stamp may name. The entry is written only after its files are stamped, so they come as values.
struct Classificazione
{
    QList<int> argomenti; // keys of prot_contenuti
    QVariant idUo;
};

class Segnatura
{
public:
    Segnatura(const Sessione &sessione, const ParametriSegnatura &parametri, const Chiave &chiave, QDate data,
              const Classificazione &classificazione = {});

    bool ancheGiaArchiviati() const { return m_parametri.sovrascrivi || m_perArea; }
    bool riguarda(const QString &nome) const; // files of this kind get one
    // The stamped content of such a file. Nothing when it can't be stamped; the notice then says why, if there is more
    // to say than that it is no message.
    std::optional<QByteArray> ApponiSegnatura(const QString &nome, const QByteArray &contenuto, QString &avviso) const;
    QByteArray timbraScansione(const QByteArray &pdf) const; // as the MicroREI scanner does

private:
    std::optional<QString> datiAggiuntivi(const Classificazione &classificazione) const;
    QString protocollo() const;
    QString riga() const;
    QByteArray segnaPdf(const QByteArray &pdf) const;

    const Sessione &m_sessione;
    const ParametriSegnatura m_parametri;
    const Chiave m_chiave;
    const QDate m_data;
    const bool m_perArea; // this customer's stamps name the workflows
    const std::optional<QString> m_aggiunta; // nothing for an unknown code
};

} // namespace Protocollo
