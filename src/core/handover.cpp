/*
 * Reports a value of the wrong type passed to a window, with both type names in readable form.
 */
#include "core/handover.h"

#include <cxxabi.h>

namespace {

std::string nomeDi(const std::type_info &tipo)
{
    // The demangled name is allocated with malloc, hence free; null means that demangling failed.
    const std::unique_ptr<char, decltype(&std::free)> nome(abi::__cxa_demangle(tipo.name(), nullptr, nullptr, nullptr),
                                                           std::free);
    return nome ? nome.get() : tipo.name();
}

} // namespace

void DatiPassati::tipoErrato(const std::type_info &atteso) const
{
    throw std::logic_error("La finestra attende " + nomeDi(atteso) + " e ha ricevuto "
                           + (vuoti() ? "nulla" : nomeDi(m_valore.type())));
}
