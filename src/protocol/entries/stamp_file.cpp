#include "protocol/entries/stamp_file.h"

#include "platform/database/locks.h"
#include "platform/values/long_work.h"
#include "protocol/entries/entry_actions.h"
#include "protocol/service/attachments.h"
#include "protocol/service/logs.h"
#include "registers/common/people/email.h"

#include <QXmlStreamWriter>

namespace Protocollo {

namespace {

struct Nodo
{
    QString nome;
    QString testo;
    std::vector<Nodo> figli = {};
};

Nodo con(const QString &nome, const std::vector<Nodo> &figli)
{
    return {nome, {}, figli};
}

const QString indirizzoTelematico = u"IndirizzoTelematico"_s;

void scrivi(QXmlStreamWriter &xml, const Nodo &nodo)
{
    static const QRegularExpression vietati(uR"([\x00-\x08\x0B\x0C\x0E-\x1F])"_s); // no XML file may hold them
    xml.writeStartElement(nodo.nome);
    if (nodo.nome == indirizzoTelematico)
        xml.writeAttribute(u"tipo"_s, u"smtp"_s);
    if (!nodo.testo.isEmpty())
        xml.writeCharacters(QString(nodo.testo).remove(vietati));
    for (const Nodo &figlio : nodo.figli)
        scrivi(xml, figlio);
    xml.writeEndElement();
}

Nodo origine(const Sessione &sessione, const Nodo &codice)
{
    const auto ente = sessione.db.primaRiga(u"SELECT * FROM collegio_provinciale"_s);
    const auto dato = [&](QStringView colonna) { return ente ? ente->testo(colonna) : QString(); };
    const QString casella = dato(u"legalmail").isEmpty() ? dato(u"e_mail") : dato(u"legalmail");
    esigi(!casella.isEmpty(), u"Attenzione, email e PEC non inserite sull'anagrafica dell'Ente!"_s);
    const Nodo nome{u"Denominazione"_s, sessione.collegio.nome};
    const Nodo indirizzo = con(u"Indirizzo"_s, {{u"Toponimo"_s, dato(u"ds_ind")},
                                                {u"Civico"_s},
                                                {u"CAP"_s, dato(u"cd_cap")},
                                                {u"Comune"_s, dato(u"ds_citta")},
                                                {u"Provincia"_s, dato(u"cd_sg_prov")}});
    const Nodo unita = con(u"UnitaOrganizzativa"_s, {nome, con(u"IndirizzoPostale"_s, {nome, indirizzo})});
    return con(u"Origine"_s, {{indirizzoTelematico, casella},
                              con(u"Mittente"_s, {con(u"Amministrazione"_s, {nome, codice, unita})})});
}

Nodo destinazione(const MittDest &parte)
{
    esigi(indirizzoEmailValido(parte.pec),
          u"Indirizzo PEC del destinatario '%1' non inserito o non valido!"_s.arg(parte.denominazione));
    const Nodo amministrazione = con(u"Amministrazione"_s, {Nodo{u"Denominazione"_s, parte.denominazione}});
    return con(u"Destinazione"_s, {{indirizzoTelematico, parte.pec}, con(u"Destinatario"_s, {amministrazione})});
}

QByteArray segnaturaDi(const Sessione &sessione, const Voce &voce)
{
    const Nodo codice{u"CodiceAmministrazione"_s, sessione.collegio.codiceIpa.trimmed()};
    esigi(!codice.testo.isEmpty(), u"Attenzione, codice IPA non inserito sull'anagrafica dell'Ente!"_s);
    std::vector<Nodo> intestazione{
        con(u"Identificatore"_s, {codice,
                                  {u"CodiceAOO"_s},
                                  {u"NumeroRegistrazione"_s, numeroTesto(voce.chiave.numero)},
                                  {u"DataRegistrazione"_s, voce.dt_protocollo.toString(Qt::ISODate)}}),
        origine(sessione, codice)};
    const QList<Corrispondente> parti = voce.conLista() ? voce.componenti : QList{voce.corrispondente};
    LavoroLungo lavoro(u"Generazione della segnatura"_s, int(parti.size()));
    for (int fatte = 0; const Corrispondente &parte : parti) {
        lavoro.vaiA(fatte++);
        intestazione.push_back(destinazione(LeggiMittDest(sessione, parte)));
    }
    intestazione.push_back({u"Oggetto"_s, voce.note});

    QByteArray file;
    QXmlStreamWriter xml(&file);
    xml.writeStartDocument();
    scrivi(xml, con(u"Segnatura"_s, {con(u"Intestazione"_s, intestazione)}));
    xml.writeEndDocument();
    return file;
}

} // namespace

void GeneraSegnatura(const Sessione &sessione, const Chiave &chiave)
{
    const BloccoRecord blocco(sessione.db, chiave.tabella(), chiaveBlocco(chiave));
    const Voce voce = Voce::leggi(sessione, chiave);
    cDocumento documento(sessione, chiave, voce.dt_protocollo);
    esigi(!documento.flSegnatura(), u"Il protocollo ha già una segnatura!"_s);
    documento.NuovoAllegato(
        u"Segnatura_%1_%2.xml"_s.arg(sessione.dialogo.adesso().toString(u"yyyyMMdd_HHmmss")).arg(chiave.numero),
        segnaturaDi(sessione, voce));

    Deposito deposito = documento.SalvaAllegati({voce.argomenti, voce.id_uo});
    Transazione transazione(sessione.db);
    impostaSegno(sessione.db, chiave, u"allegati"_s, true);
    RegProtModifica(sessione, chiave, PreparaModifiche(sessione, voce, voce, documento.Modifiche()));
    deposito.metti();
    transazione.conferma();
    deposito.conferma();
}

} // namespace Protocollo
