// What any office would swear by, on the last day of a month. Each check compares the program with the notebook, or two
// places of the program that answer the same question.
#pragma once

#include "office.h"

namespace Anni {

class Controlli
{
public:
    explicit Controlli(Ufficio &ufficio) : m_ufficio(ufficio), m_db(ufficio.db), m_giorno(ufficio.oggi) { }

    Guasti tutti();
    // Right after a deed: a rebuild of all states changes nothing.
    Guasti stabile();

private:
    void guasto(const QString &controllo, const QString &chi, const QString &testo)
    {
        m_guasti.push_back({controllo, chi, testo});
    }
    std::vector<Persona *> iscritti()
    {
        return m_ufficio.taccuino.tutte([](const Persona &una) { return una.iscritto() && !una.svolte.empty(); });
    }
    QString sigla(int chiave, const QString &classe = u"C"_s) const { return m_ufficio.sigla(chiave, classe); }

    void stati();
    void numeri();
    void elenchi();
    void statistiche();
    void certificati();
    void praticanti();
    void professionisti();
    void soldi();
    void incassi();
    void ricevute();
    void morosi();
    void orfani();
    void protocollo();
    void modificheProtocollo();
    void domanda();
    void anzianita();
    void scritti();
    void gruppi();
    void rilevazione();
    void disciplina();
    void indirizzi();
    void finestre();
    void variazioni();
    void indice();
    void inLinea();
    void domande();
    void datePraticanti();
    void lettere();
    void etichette();
    void scarico();
    void pubblicati();
    void tributi();
    void esercenti();
    void ricostruzione();

    void stesseChiavi(const QString &controllo, const QString &cosa, std::vector<int> trovati,
                      const std::set<int> &attesi);

    Ufficio &m_ufficio;
    Database &m_db;
    const QDate m_giorno;
    Guasti m_guasti;
};

} // namespace Anni
