/*
 * Declares the executor and the state that script lines share while they run: the open register,
 * the secretary with her queued answers and memory, the mail server and the count of errors.
 */
#pragma once

#include "core/open_register.h"
#include "play/script.h"
#include "play/secretary.h"
#include "support/driver.h"
#include "support/mail_server.h"

// Does what scripts say; main.cpp explains their words.
class Esecutore
{
public:
    Esecutore(const QString &edizione, const QString &cartella);

    // Errors derived from std::exception do not leave this call; the caller learns of them from
    // errori().
    void esegui(Pilota &pilota, const std::vector<Battuta> &battute);
    int errori() const { return m_errori; }

private:
    using Parola = void (*)(Esecutore &, Pilota &, const Battuta &);
    static const std::map<QString, Parola> &azioni();
    static const std::map<QString, Parola> &contorni(); // they belong to the action before or after them

    void esegui(Pilota &pilota, const Battuta &battuta);
    void nuovo();
    void giorno(QDate giorno);
    const Sessione &sessione() const; // of the program that "giorno" started
    void finestra(const Battuta &battuta);
    void mostra(Pilota &pilota, const QString &controllo);
    void anteprima(const QString &nome);
    void posta();
    void banca(const QString &ordini, const QString &esiti, const QString &moroso);
    void risponde(const QString &risposta);
    void verifica(const Battuta &battuta, bool atteso);
    bool riguarda(const QStringList &edizioni) const;

    const QString m_edizione;
    // Must end with a slash, as file names are simply appended.
    const QString m_cartella;
    const QString m_fileRegistro;
    Segretaria m_segretaria;
    // Null until "giorno". Declared after m_segretaria, so that it is destroyed before the
    // secretary it was opened with.
    std::unique_ptr<RegistroAperto> m_registro;
    std::optional<ServerSmtp> m_server;
    int m_errori = 0;
};
