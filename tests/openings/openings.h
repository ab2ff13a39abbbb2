#pragma once

#include "core/handover.h"
#include "support/test_register.h"

// The register on which a window is opened.
class Campione : public RegistroProva
{
public:
    using RegistroProva::RegistroProva;

    // An object that the window's opener would own.
    template<class T, class... A> T *tieni(A &&...argomenti)
    {
        return static_cast<T *>(m_tenuti.emplace_back(std::make_shared<T>(std::forward<A>(argomenti)...)).get());
    }

private:
    std::vector<std::shared_ptr<void>> m_tenuti;
};

// Where the catalogue test must treat a window otherwise.
struct Eccezioni
{
    QStringList edizioni; // the only ones that have the window
    QStringList daNonPremere; // controls that start another program or reach a server
    QStringList scritteDaTutti; // tables, or "table.column", that it rightly writes for a view-only user too
    QStringList timbri; // columns that every save writes, to say when or by whom
    bool atto = false; // confirming is itself the change, even with nothing typed
    bool senzaFlagWeb = false; // what it changes of a person is not published
};

// How the catalogue test and the picture tool open a window on the sample register. One that has no entry is opened
// with a member. Each feature has a file here; a window gets one entry for each of its ways to work:
//
//   const Aperture aperture{
//       {u"frmDomandeAlbo", {.operazione = u"CP"_s}},
//       {u"frm09", conIscritto(u"SO"_s)},
//       {u"frm10", [](Campione &prova) { return Passaggio{.riga = ...}; }},
//   };
struct Apertura
{
    using Prepara = std::function<Passaggio(Campione &)>; // may add the rows that it needs

    Apertura(const char16_t *finestra, Prepara prepara, Eccezioni eccezioni = {});
    Apertura(const char16_t *finestra, const Passaggio &passaggio, Eccezioni eccezioni = {});

    QString finestra;
    Prepara prepara;
    Eccezioni eccezioni;
};

struct Aperture
{
    Aperture(std::initializer_list<Apertura> aperture);
    static std::vector<Apertura> di(const QString &finestra); // at least one
};

// The first member of the sample in that state, with his number, register and name.
Apertura::Prepara conIscritto(const QString &operazione = {}, const DatiPassati &dati = {},
                              const QString &stato = u"IS"_s);
// The first trainee of the sample.
Apertura::Prepara conPraticante(const QString &operazione = {}, const DatiPassati &dati = {});
