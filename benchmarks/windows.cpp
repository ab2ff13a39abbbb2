#include "benchmark.h"
#include "core/window.h"
#include "openings/openings.h"

// Every window of the catalogue, in each of its ways to work, from the call to its picture.
namespace {

constexpr double ammessi = 200;

// The register's files are asked this often at most; of the windows that everybody opens all day long, half as often. 0
// for those that show a list of thousands, which they have to read.
int operazioniAmmesse(const QString &finestra)
{
    static const QStringList quotidiane{u"frmRicAlbo"_s, u"frm01"_s, u"frmQuoteEC"_s};
    static const QStringList conElenco{u"frmProtRegistrazione"_s, u"frmProtRicComponenti"_s,
                                       u"frmProtRicCorrispondente"_s};
    return conElenco.contains(finestra) ? 0 : quotidiane.contains(finestra) ? 100 : 200;
}

// By the edition in which they are opened: the register's own, for all that it has.
std::map<QString, std::vector<std::pair<QString, Apertura>>> aperture(const QString &edizione)
{
    const QStringList scelte = qEnvironmentVariable("FINESTRE").split(u' ', Qt::SkipEmptyParts);
    std::map<QString, std::vector<std::pair<QString, Apertura>>> tutte;
    for (const auto &[finestra, voce] : Catalogo::tutte()) {
        if (!scelte.isEmpty() && !scelte.contains(finestra))
            continue;
        int numero = 0;
        for (const Apertura &apertura : Aperture::di(finestra)) {
            const QStringList &sole = apertura.eccezioni.edizioni;
            tutte[sole.isEmpty() || sole.contains(edizione) ? edizione : sole.first()].emplace_back(
                u"apre %1 (%2)"_s.arg(finestra).arg(numero++), apertura);
        }
    }
    return tutte;
}

// Outside any transaction, as at the desk: inside one a statement does not pay for the lock on the file, and a query
// for each row would go unseen.
void misura(Banco &banco, Campione &prova, const QString &nome, const Apertura &apertura)
{
    const Passaggio passaggio = apertura.prepara(prova);
    prova.dialogo.detti();
    std::unique_ptr<Finestra> finestra;
    const auto apri = [&] {
        finestra = Catalogo::crea(prova.sessione, apertura.finestra, passaggio, nullptr);
        if (!finestra)
            throw Rifiuto(prova.dialogo.detti().join(u' '));
        finestra->show();
        QCoreApplication::processEvents(); // it paints, and does what it had put off
    };
    banco.misura(nome, apri, ammessi,
                 {.prima = [&] { finestra.reset(); },
                  .volte = 2,
                  .registro = &prova.db,
                  .operazioni = operazioniAmmesse(apertura.finestra)});
}

const Misurazione finestre(u"finestre", [](Banco &banco) {
    QStringList chiuse;
    for (const auto &[edizione, sue] : aperture(banco.edizione.codice)) {
        std::optional<Campione> prova; // a copy, thrown away once a window has written to it
        for (const auto &[nome, apertura] : sue) {
            if (!prova || prova->db.valore(u"SELECT total_changes()"_s).toLongLong() > 0)
                prova.emplace(edizione, QString(), banco.db.percorso());
            prova->dialogo.impostaAdesso(banco.dialogo.adesso());
            try {
                misura(banco, *prova, nome, apertura);
            } catch (const Rifiuto &rifiuto) { // for want of a scanner, say
                qInfo().noquote() << nome << "non si apre qui:" << rifiuto.testo;
            } catch (const std::exception &errore) {
                chiuse << nome + u": "_s + QString::fromUtf8(errore.what());
            }
        }
    }
    if (!chiuse.isEmpty())
        throw Errore(chiuse.join(u'\n'));
});

} // namespace
