/*
 * Finds out how a member's change differs from the register and which differences start out as
 * accepted. The constructor of Confronto loads both sides and runs the comparisons, which add
 * destinations and differences to it. For lists, Abbinamento first pairs the rows of both sides
 * with each other and with the notes of what was last sent. The notes then decide in
 * ConfrontaCampo() and elimina(): what the member left as it was sent isn't preselected, and
 * neither is a deletion that may just be a row he never had online.
 */
#include "exchange/online/review/comparison.h"

#include "exchange/online/link/row_owner.h"
#include "exchange/online/publish/declared.h"
#include "platform/values/format.h"
#include "platform/values/texts.h"

namespace Sorvane {

namespace {

Record esistente(const std::optional<Record> &riga, const QString &altrimenti, Icona icona)
{
    // Called while Confronto initialises its members, so a missing row ends the construction
    // before another member is read from it.
    esigi(riga.has_value(), altrimenti, {}, icona);
    return *riga;
}

// Values that mean the same come out equal.
QString inChiaro(const ColonnaSchema &colonna, const QVariant &valore)
{
    switch (colonna.tipo) {
    case TipoColonna::Logico:
        if (colonna.nome.startsWith(u"aut_"))
            return valore.toBool() ? u"Autorizza"_s : u"Non autorizza"_s;
        return Testi::siNo(valore.toBool());
    case TipoColonna::Data: return testoDi(valore, Formato::Data);
    // 0 and NULL both read as empty, so going from one to the other is no difference.
    case TipoColonna::Intero: return valore.toLongLong() == 0 ? QString() : valore.toString();
    default: return valore.toString();
    }
}

// What a row is known by on both sides.
struct Chiavi
{
    // Both constructors pass the key through comeSulServer, so that rows of either side can be
    // compared. A numero of 0 means that there is none.
    explicit Chiavi(const Record &riga)
        : chiave(comeSulServer(riga.testo(u"chiave").trimmed())),
          numero(riga.contiene(u"numero") ? riga.intero(u"numero") : 0)
    {
    }
    explicit Chiavi(const Valori &riga)
        : chiave(comeSulServer(riga[u"chiave"_s].toString().trimmed())), numero(riga[u"numero"_s].toInt())
    {
    }

    QString chiave;
    int numero = 0;
};

template<class Riga> std::vector<Chiavi> chiaviDi(const std::vector<Riga> &righe)
{
    return {righe.begin(), righe.end()};
}

// For each its partner's place among the others, or -1. Nobody has two: some have the same key.
QList<int> accoppia(const std::vector<Chiavi> &une, const std::vector<Chiavi> &altre)
{
    QList<int> posti(std::ssize(une), -1);
    const auto cerca = [&](bool perChiave, bool perNumero) {
        for (int i = 0; i < std::ssize(une); ++i) {
            const Chiavi &una = une[size_t(i)];
            for (int posto = 0; posti[i] < 0 && posto < std::ssize(altre); ++posto) {
                const Chiavi &altra = altre[size_t(posto)];
                // Two rows without a number don't match by it, and a place that is taken isn't
                // given again.
                if ((!perChiave || una.chiave == altra.chiave)
                    && (!perNumero || (una.numero > 0 && una.numero == altra.numero)) && !posti.contains(posto))
                    posti[i] = posto;
            }
        }
    };
    // From the surest match to the weakest; a row paired in one pass is left alone by the next. If
    // the key K has the numbers 1 and 2 here and 2 and 1 there, the first pass crosses them
    // correctly, where the key alone would pair them in order. The second finds rows that were
    // renumbered, the third those whose text was changed under the same number.
    cerca(true, true);
    cerca(true, false);
    cerca(false, true);
    return posti;
}

} // namespace

Confronto::Confronto(const Sessione &aperta, const Opzioni &concesse, int id)
    : sessione(aperta),
      opzioni(concesse),
      IdAggiornamento(id),
      variazione(esistente(aperta.db.primaRiga(u"SELECT * FROM SorvaneAnagrafica WHERE IdAggiornamento = ?"_s, id),
                           u"Nessuna scheda selezionata!"_s, Icona::Avviso)),
      cdMatr(variazione.intero(u"CdMatr")),
      iscritto(esistente(aperta.db.primaRiga(u"SELECT rowid AS riga, * FROM ragioniere WHERE cd_matr = ?"_s, cdMatr),
                         u"Attenzione, anagrafica non trovata su Ravi!"_s, Icona::Errore)),
      MostraTutti(variazione.testo(u"Stato") != u"N" && variazione.testo(u"Stato") != u"S"),
      note(aperta.db, cdMatr, id),
      nota(note.di(u"SorvaneAnagrafica"_s).empty() ? Nota() : note.di(u"SorvaneAnagrafica"_s).front()),
      tuttoInviato(!iscritto.vero(u"fl_web")
                   && !aperta.db.esiste(u"SELECT 1 FROM SorvaneInviate WHERE cd_matr = ?"_s, cdMatr))
{
    // The initialisers above depend on one another: variazione gives cdMatr, and that finds
    // iscritto and the notes. Members are initialised in the order of their declaration, which has
    // to keep this sequence.
    if (!MostraTutti)
        controllaCodiceFiscale(aperta.db, variazione);
    // The first destination, as the comparisons and Applicazione reach it by the fixed index
    // Confronto::anagrafica.
    aggiungi({u"ragioniere"_s, iscritto});
    confrontaContatti(*this);
    confrontaIndirizzi(*this);
    confrontaAbilitazioni(*this);
    confrontaConsensi(*this);
    if (opzioni.FlTitoloDiStudioAgg)
        confrontaTitoli(*this);
    if (opzioni.FlOccupazioneAgg)
        confrontaOccupazioni(*this);
    if (opzioni.FlAttivitaSpecificheAgg)
        confrontaAttivita(*this);
    if (opzioni.FlAutocertificazione && MostraTutti)
        elencaAutocertificazioni(*this);
}

int Confronto::aggiungi(const Destinazione &destinazione)
{
    destinazioni.push_back(destinazione);
    return int(destinazioni.size()) - 1;
}

void Confronto::elenca(const Differenza &differenza, bool diversa)
{
    if (diversa || MostraTutti)
        differenze.push_back(differenza);
}

std::optional<QVariant> inviato(const Nota &nota, const QString &inLinea)
{
    // No value means that it isn't known what was sent. A note that lacks the column gives an
    // invalid QVariant instead, which counts as sent empty. The names in the notes are in lower
    // case.
    return nota ? std::optional(nota->value(inLinea.toLower())) : std::nullopt;
}

// The service's copy may be in capitals.
bool Confronto::cambiato(const QString &tabella, const QString &colonna, const QVariant &inviato,
                         const QVariant &web) const
{
    const ColonnaSchema &descrizione = *sessione.schema.colonna(tabella, colonna);
    return inChiaro(descrizione, inviato).trimmed().compare(inChiaro(descrizione, web).trimmed(), Qt::CaseInsensitive)
           != 0;
}

void Confronto::ConfrontaCampo(int dove, const QString &etichetta, const QString &colonna, const QVariant &web,
                               Modo modo)
{
    const Destinazione &destinazione = destinazioni.at(size_t(dove));
    const QVariant albo = destinazione.attuale ? destinazione.attuale->valore(colonna) : QVariant();
    const ColonnaSchema &descrizione = *sessione.schema.colonna(destinazione.tabella, colonna);
    const QString prima = inChiaro(descrizione, albo);
    const QString dopo = inChiaro(descrizione, web);
    const bool nuovo = !destinazione.attuale && modo.nuovo;
    // A field that he left as it was sent is the register's change, not his. A new row that has a
    // note was sent once and deleted by the office since, so it isn't preselected either. This
    // comparison ignores capitals but the one below doesn't: "Via Roma" against "VIA ROMA" is
    // listed, yet refused at first if either was sent.
    if (modo.inviato && (nuovo || !cambiato(destinazione.tabella, colonna, *modo.inviato, web)))
        modo.agg = Agg::No;
    // An emptied field takes the column's default, or NULL if it has none. This includes an
    // integer of 0, which reads as empty.
    elenca({etichetta, nuovo ? *modo.nuovo : testoCodice(colonna, prima), testoCodice(colonna, dopo), dove, modo,
            colonna, dopo.isEmpty() ? testoONull(descrizione.predefinito) : web},
           nuovo || prima != dopo);
}

void Confronto::elimina(const Destinazione &destinazione, const Nota &nota,
                        const std::vector<std::pair<QString, QString>> &campi)
{
    const int dove = aggiungi(destinazione);
    destinazioni.back().eliminata = true;
    // With neither a note nor tuttoInviato, the row may be missing only because he never had it
    // online, so the deletion has to be chosen.
    const Agg agg = nota || tuttoInviato ? Agg::Si : Agg::No;
    for (const auto &[etichetta, valore] : campi) {
        // The first line carries the choice for the whole row: if it is refused, Applicazione
        // leaves the destination alone. The bindings are references, so comparing addresses finds
        // the first element even if texts repeat.
        const bool capo = &etichetta == &campi.front().first;
        elenca({etichetta, valore, u"<ELIMINATO!>"_s, dove, {.agg = capo ? agg : Agg::SenzaScelta, .capo = capo}});
    }
}

QStringList Confronto::cancellazioni(const QString &tabella) const
{
    QStringList avvisi;
    if (MostraTutti)
        return avvisi;
    for (const Differenza &differenza : differenze) {
        const Destinazione &destinazione = destinazioni[size_t(differenza.destinazione)];
        if (differenza.modo.agg == Agg::Si && !destinazione.avviso.isEmpty()
            && (tabella.isEmpty() || destinazione.tabella == tabella))
            avvisi << destinazione.avviso;
    }
    // Each accepted field of a destination has added the same warning.
    avvisi.removeDuplicates();
    return avvisi;
}

Abbinamento::Abbinamento(const Confronto &confronto, const std::vector<Record> &albo, const std::vector<Record> &web,
                         const QString &tabella, const QStringList &chiave,
                         const std::function<bool(const Valori &)> &quali)
{
    const auto conChiave = [&](std::vector<Valori> righe) {
        // Filtered before pairing, as a table's notes can hold rows of another kind, which would
        // take the places of the right ones. The key is then joined as in the queries: street "Via
        // Roma 1" and place "Borgo" give "Via Roma 1|Borgo".
        std::erase_if(righe, [&](const Valori &riga) { return quali && !quali(riga); });
        for (Valori &riga : righe) {
            QStringList parti;
            for (const QString &colonna : chiave)
                parti << riga.value(colonna).toString();
            riga.insert(u"chiave"_s, parti.join(u'|'));
        }
        return righe;
    };
    const bool annotate = confronto.note.presenti();
    const std::vector<Valori> note = conChiave(confronto.note.di(tabella));
    const QList<int> compagne = accoppia(chiaviDi(web), chiaviDi(albo));
    const QList<int> noteAlbo = accoppia(chiaviDi(albo), chiaviDi(note));
    const QList<int> noteWeb = accoppia(chiaviDi(web), chiaviDi(note));
    const auto notaAlbo = [&](int i) {
        // Three cases: nothing if the member has no notes at all, an empty note if they don't know
        // this row, else the note itself. The empty one still counts as a note, so his values are
        // compared with nothing sent.
        return !annotate ? Nota() : noteAlbo[i] < 0 ? Valori() : note[size_t(noteAlbo[i])];
    };
    for (int i = 0; i < std::ssize(web); ++i) {
        Voce &voce = voci.emplace_back(Voce{.web = web[size_t(i)], .numero = QString::number(i + 1)});
        if (const int compagna = compagne[i]; compagna >= 0) {
            voce.albo = albo[size_t(compagna)];
            voce.nota = notaAlbo(compagna);
        } else if (noteWeb[i] >= 0) { // the office has deleted it since, if it's of a list
            voce.nota = note[size_t(noteWeb[i])];
        }
    }
    for (int i = 0; i < std::ssize(albo); ++i) {
        const Record &riga = albo[size_t(i)];
        // He can only have removed what he had online. With notes, that is a row they know;
        // without, it is assumed unless the query says otherwise, as for a fourth further address,
        // whose "pubblicata" is 0.
        const bool forseInLinea =
            annotate ? noteAlbo[i] >= 0 : !riga.contiene(u"pubblicata") || riga.vero(u"pubblicata");
        if (forseInLinea && !compagne.contains(i))
            omesse.push_back({.albo = riga, .nota = notaAlbo(i)});
    }
}

QString testoCodice(const QString &colonna, const QString &codice)
{
    using Parole = QHash<QString, QString>;
    static const Parole spedizioni{{u"0"_s, u"Email"_s}, {u"1"_s, u"Fax"_s}, {u"2"_s, u"Posta"_s}};
    static const QHash<QString, Parole> tipi{
        {u"cd_tipo_indirizzo_studio"_s,
         {{u"D"_s, u"Domicilio Professionale"_s},
          {u"R"_s, u"Recapito Professionale"_s},
          {u"S"_s, u"Studio Professionale"_s}}},
        {u"tipo_studio"_s, {{u"D"_s, u"Diploma"_s}, {u"U"_s, u"Diploma Universitario"_s}, {u"L"_s, u"Laurea"_s}}},
    };
    if (colonna == u"fl_spedizione")
        return spedizioni.value(codice, codice);
    // An unknown or empty code of these columns is shown as undefined, one of fl_spedizione as it
    // is. Values of other columns are no codes and pass unchanged.
    return tipi.contains(colonna) ? tipi[colonna].value(codice, u"(non definito)"_s) : codice;
}

} // namespace Sorvane
