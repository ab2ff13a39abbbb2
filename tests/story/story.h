#pragma once

#include "story/steps.h"
#include "support/test_online_service.h"

// Three years of one office, from an empty register, with nothing but the windows and real servers: what one feature
// writes, the next one reads. Nicolò D'Amico goes all the way. Ada Neri, his supervisor and the president, has the key
// that he has as a trainee, pays what she owes, and must never get what is meant for him.
//
// The chapters build on one another, so they run together: ./test story TestStoria
class TestStoria : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void init();
    void cleanup();
    void cleanupTestCase();

    // beginning.cpp
    void lUfficioApre();
    void laPresidenteELaPrimaIscritta();
    void postaEProtocolloSiPreparano();
    // traineeship.cpp
    void chiedeDiFarePratica();
    void faPratica();
    void superaLEsame();
    // registration.cpp
    void entraNellAlbo();
    void unaCircolareVaATutti();
    // dues.cpp
    void riceveLaQuota();
    void laBancaNePagaMeta();
    // reminder.cpp
    void vieneSollecitato();
    void lUltimoAvvisoDiceQuantoDeve();
    void vieneSospeso();
    // outside.cpp
    void ilRegistroVaInConservazione();
    void lAnagrafeTributariaSaDellaSospensione();
    void loScaricoMostraLaSospensione();
    void ilServizioInLineaLoRiceve();
    void unaSuaModificaTornaIndietro();
    // upkeep.cpp
    void ilRegistroSiSalvaESiAggiorna();
    void dopoUnGuastoTuttoEAncoraLi();

private:
    std::optional<Ufficio> m_ufficio;
    std::optional<SorvaneProva> m_inLinea;
    QStringList m_salvato; // the register's rows at the backup
    bool m_interrotta = false;
};

inline const QString codiceNicolo = u"DMCNCL00B01A944K"_s;
inline const QString pecNicolo = u"nicolo.damico@pec.example"_s;
inline const QString pecAda = u"ada.neri@pec.example"_s;
