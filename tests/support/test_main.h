#pragma once

// Every test class of a folder enters itself; the folder's program runs them all:
//
//   class TestEuro : public QObject { Q_OBJECT ... };
//   PROVA(TestEuro)
//   #include "test_euro.moc"
class Prove
{
public:
    using Crea = std::function<std::unique_ptr<QObject>()>;
    explicit Prove(Crea crea) { elenco().push_back(std::move(crea)); }
    static std::vector<Crea> &elenco();
};

#define PROVA(Classe) static const Prove prova##Classe([] { return std::unique_ptr<QObject>(new Classe); });
