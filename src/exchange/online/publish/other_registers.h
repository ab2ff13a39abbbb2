#pragma once

#include "exchange/online/publish/pass.h"
#include "exchange/online/publish/web_marks.h"

// Trainees, companies, practices and groups, each in a transaction of its own.
namespace Sorvane {

// The tenant's rows that stand for one kind of our records, by the record's key. They are looked up once for all: the
// server may be far away.
class RigheRemote
{
public:
    // Those with these values; the last argument says of what they are.
    RigheRemote(Giro &giro, const QString &tabella, const QString &chiave, const Valori &quali,
                const QString &registro);

    std::optional<int> id(int chiave) const; // refuses when there are several
    int scrivi(int chiave, const Valori &valori); // returns its id
    void elimina(int chiave);

private:
    void leggi(const Valori &quali);

    Giro &m_giro;
    const QString m_tabella;
    const QString m_chiave;
    const Valori m_quali;
    const QString m_registro;
    QMultiHash<int, int> m_id;
};

// One kind of record: how it is read, and published. False leaves it marked.
struct Specie
{
    QString cosa; // "Esportazione Gruppi"
    std::function<std::optional<Record>(int chiave)> leggi;
    std::function<bool(int chiave, const Record &)> pubblica;
};
// Stops without a word when the user asks. Returns how many were published.
int perOgnuno(Giro &giro, const QVariantList &chiavi, SegniWeb &segni, const Specie &specie);

int pubblicaPraticanti(Giro &giro, const QVariantList &chiavi, SegniWeb &segni);
int pubblicaStudi(Giro &giro, const QVariantList &chiavi, SegniWeb &segni);
int pubblicaGruppi(Giro &giro, const QVariantList &chiavi, SegniWeb &segni);

void svuotaSoggetto(Database &cnn, int IdSoggetto); // of its members and dates
inline const QString prefissoPraticanti = u"Prat"_s; // of their photos

} // namespace Sorvane
