#pragma once

#include "exchange/online/publish/pass.h"
#include "exchange/online/publish/web_marks.h"

// Trainees, companies, practices and groups, each in a transaction of its own.
namespace Sorvane {

// The row of the tenant that stands for one record of ours, whether the service has it or not.
class RigaRemota
{
public:
    // Refuses when there are several; the last argument says of what.
    RigaRemota(Giro &giro, const QString &tabella, const Valori &chiave, const QString &registro);

    std::optional<int> id() const { return m_id; }
    int scrivi(const Valori &valori); // returns its id
    void elimina();

private:
    std::optional<int> cerca() const;

    Giro &m_giro;
    const QString m_tabella;
    const Valori m_chiave;
    const QString m_registro;
    std::optional<int> m_id;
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
