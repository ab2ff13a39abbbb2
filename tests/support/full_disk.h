#pragma once

#include <csignal>
#include <sys/resource.h>

// While it lives the files of this program grow to so many bytes, and the write after that fails.
class DiscoPieno
{
public:
    explicit DiscoPieno(rlim_t byte)
    {
        std::signal(SIGXFSZ, SIG_IGN);
        ::getrlimit(RLIMIT_FSIZE, &m_prima);
        const rlimit scarso{byte, m_prima.rlim_max};
        ::setrlimit(RLIMIT_FSIZE, &scarso);
    }
    DiscoPieno(const DiscoPieno &) = delete;
    ~DiscoPieno() { ::setrlimit(RLIMIT_FSIZE, &m_prima); }

private:
    rlimit m_prima{};
};
