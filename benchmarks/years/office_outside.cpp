#include "office.h"

#include "exchange/online/link/service.h"
#include "exchange/online/publish/run.h"
#include "national/communications/ini_pec.h"
#include "national/communications/reginde.h"
#include "platform/values/files.h"

#include <QXmlStreamReader>

namespace Anni {

// The index keeps what it is told: it gets a file and takes its lines one after the other.
void Ufficio::informaIndice(const Fatto &)
{
    const IniPec::Invio file(sessione, {.senzaErrate = true});
    if (!file.errori().isEmpty())
        throw Errore(file.errori().front());
    if (file.righe() == 0)
        throw Saltato();
    const QString percorso = m_cartella.filePath(u"inipec.csv"_s);
    file.salva(percorso);
    for (const QString &linea : QString::fromLatin1(leggiFile(percorso)).split(u'\n', Qt::SkipEmptyParts)) {
        const QStringList campi = linea.trimmed().split(u';');
        const auto campo = [&](int i) { return campi.value(i).remove(u'"'); };
        if (campo(5) == u"3")
            taccuino.indice.erase(campo(4));
        else
            taccuino.indice[campo(4)] = campo(0);
    }
}

void Ufficio::informaMinistero(const Fatto &fatto)
{
    const bool primo = !RegIndE::ultimoInvio(db).isValid();
    const RegIndE::Comunicazione comunicazione(sessione,
                                               {.interoAlbo = primo, .elencoSpeciale = true, .senzaErrate = true});
    if (!comunicazione.inviabile())
        strano(fatto, comunicazione.resoconto().simplified().left(200));
    comunicazione.salva(m_cartella.filePath(u"reginde.xml"_s));
    QXmlStreamReader xml(comunicazione.xml());
    QString operazione, codice;
    while (!xml.atEnd()) {
        xml.readNext();
        if (!xml.isStartElement())
            continue;
        if (xml.name() == u"OperazioneRichiesta")
            operazione = xml.readElementText();
        else if (xml.name() == u"Soggetto")
            codice = xml.attributes().value(u"codiceFiscale"_s).toString();
        else if (xml.name() == u"Ruolo") {
            const QString situazione = xml.attributes().value(u"status"_s).toString();
            const bool presente = taccuino.ministero.contains(codice);
            if (operazione == u"inserimento" && presente)
                strano(fatto, codice + u" è inserito, e c'è già"_s);
            if (operazione != u"inserimento" && !presente
                && !(aggira(u"ministry-returns") && operazione == u"modifica")) // who has come back
                strano(fatto, u"%1 di %2, che non c'è"_s.arg(operazione, codice));
            if (operazione == u"cancellazione")
                taccuino.ministero.erase(codice);
            else
                taccuino.ministero[codice] = situazione;
        }
    }
}

void Ufficio::pubblica(const Fatto &fatto)
{
    if (!inLinea)
        inLinea.emplace(sessione, u"FlgPraticanti FlgStp FlgGruppi flgQuoteAttivaCaricamento"_s);
    const Sorvane::Opzioni opzioni = Sorvane::LeggiOpzioni(Sorvane::clsSorvane(sessione), segretaria);
    Sorvane::Spettatore nessuno;
    const auto pubblicati = qScopeGuard([this] { poi(); }); // whoever went out before an error
    segretaria.detto.clear();
    Sorvane::Sincronizzazione(sessione, {.opzioni = opzioni, .tutte = fatto.numero(u"all"_s) == 1}, nessuno);
    const QString detto = segretaria.detto.join(u" // "_s);
    if (!detto.contains(u"completato") || detto.contains(u"ttenzione"))
        strano(fatto, detto.left(250));
}

} // namespace Anni
