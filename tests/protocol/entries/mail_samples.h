#pragma once

#include "platform/mail/message.h"

// In an envelope of certified mail.
inline QByteArray certificata()
{
    const Posta::Messaggio scritto{.mittente = {u"Anna"_s, u"anna@pec.it"_s},
                                   .a = {{{}, u"comune@pec.it"_s}, {{}, u"anna@pec.it"_s}},
                                   .oggetto = u"Richiesta di certificato"_s,
                                   .data = QDateTime(QDate(2026, 3, 13), QTime(9, 5))};
    return Posta::Messaggio{.mittente = {{}, u"gestore@posta.it"_s},
                            .oggetto = u"POSTA CERTIFICATA"_s,
                            .allegati = {{u"postacert.eml"_s, u"message/rfc822"_s, scritto.eml()}}}
        .eml();
}

// One document of an invoice, and the whole with these.
inline QByteArray corpo(const QByteArray &numero = "7")
{
    return "<FatturaElettronicaBody><DatiGenerali><DatiGeneraliDocumento><TipoDocumento>TD01</TipoDocumento>"
           "<Data>2026-03-05</Data><Numero>"
           + numero
           + "</Numero></DatiGeneraliDocumento></DatiGenerali><Allegati><NomeAttachment>n.1/2026.pdf</NomeAttachment>"
             "<Attachment>Y2lhbw==</Attachment></Allegati></FatturaElettronicaBody>";
}

inline QByteArray fattura(const QByteArray &corpi = corpo(), const QByteArray &partitaIva = "01234567890")
{
    return "<p:FatturaElettronica "
           "xmlns:p='urn:fatture'><FatturaElettronicaHeader><DatiTrasmissione/><CedentePrestatore>"
           "<DatiAnagrafici><IdFiscaleIVA><IdCodice>"
           + partitaIva
           + "</IdCodice></IdFiscaleIVA><Anagrafica><Denominazione>Societ\xE0</Denominazione></Anagrafica></"
             "DatiAnagrafici>"
             "</CedentePrestatore><CessionarioCommittente/></FatturaElettronicaHeader>"
           + corpi + "</p:FatturaElettronica>";
}
