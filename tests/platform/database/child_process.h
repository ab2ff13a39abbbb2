#pragma once

#include <csignal>
#include <sys/wait.h>
#include <unistd.h>

// A second program at work on the same files: runs the function in a process of its own.
class Figlio
{
public:
    using Compito = std::function<void(const Figlio &)>;

    explicit Figlio(const Compito &compito)
    {
        if (pipe(m_canale) != 0)
            qFatal("pipe");
        m_processo = fork();
        if (m_processo != 0)
            return;
        int esito = 0;
        try {
            compito(*this);
        } catch (const std::exception &errore) {
            qWarning("%s", errore.what());
            esito = 1;
        }
        _exit(esito);
    }
    Figlio(const Figlio &) = delete;
    ~Figlio()
    {
        if (m_processo)
            uccidi();
        close(m_canale[0]);
        close(m_canale[1]);
    }

    // In the child: "I have got so far"; then it waits to be killed.
    void fermati() const
    {
        while (write(m_canale[1], "!", 1) != 1)
            ;
        while (true)
            pause();
    }
    // In the test.
    void aspettaCheSiFermi() const
    {
        char segno;
        while (read(m_canale[0], &segno, 1) != 1)
            ;
    }
    void uccidi()
    {
        kill(m_processo, SIGKILL);
        aspettaLaFine();
    }
    bool aspettaLaFine() // whether it did its work
    {
        int stato = 0;
        waitpid(std::exchange(m_processo, 0), &stato, 0);
        return WIFEXITED(stato) && WEXITSTATUS(stato) == 0;
    }

private:
    int m_canale[2];
    pid_t m_processo;
};
