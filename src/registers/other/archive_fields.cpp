#include "registers/common/people/email.h"
#include "registers/common/places/address_check.h"
#include "registers/other/archive_window.h"

// The boxes of a FinestraArchivio, and the checks that go with them.

CampoTesto *FinestraArchivio::testo(QStringView nome, QStringView colonna)
{
    return m_campi.crea<CampoTesto>(colonna.toString(), nome.toString());
}

CampoTesto *FinestraArchivio::maiuscolo(QStringView nome, QStringView colonna)
{
    CampoTesto *campo = testo(nome, colonna);
    campo->soloMaiuscole();
    return campo;
}

CampoTesto *FinestraArchivio::cifre(QStringView nome, QStringView colonna)
{
    CampoTesto *campo = testo(nome, colonna);
    campo->accetta(u"\\d*"_s);
    return campo;
}

CampoTesto *FinestraArchivio::provincia(QStringView nome, QStringView colonna)
{
    CampoTesto *campo = maiuscolo(nome, colonna);
    campo->accetta(u"[A-Za-z]*"_s);
    return campo;
}

CampoData *FinestraArchivio::data(QStringView nome, QStringView colonna, const QString &seErrata)
{
    auto *campo = m_campi.crea<CampoData>(colonna.toString(), nome.toString());
    campo->seErrato(seErrata);
    return campo;
}

CampoOpzioni *FinestraArchivio::spedizione(bool richiesta)
{
    if (richiesta)
        m_obbligatori << u"fl_spedizione"_s;
    auto *modi = new CampoOpzioni({{u"Email"_s, u"0"_s}, {u"Fax"_s, u"1"_s}, {u"Posta"_s, u"2"_s}}, {}, Qt::Horizontal);
    return m_campi.usa(u"fl_spedizione"_s, modi, u"Spedizione"_s);
}

QWidget *FinestraArchivio::avviso(const QString &nome, CampoTesto *cap, CampoTesto *comune, CampoTesto *provincia)
{
    return m_avvisi.emplace_back(conNome(nome, new AvvisoIndirizzo(sessione(), cap, comune, provincia)));
}

void FinestraArchivio::esigiSpedizione() const
{
    esigi(!m_campi.valore(u"fl_spedizione"_s).isNull(), u"Il tipo di spedizione e' obbligatorio!"_s,
          m_campi.campo(u"fl_spedizione"_s), Icona::Informazione, u"ATTENZIONE!"_s);
}

void FinestraArchivio::controllaEmail(const QString &colonna, const QString &nome) const
{
    auto *casella = m_campi.campo<CampoTesto>(colonna);
    proseguiSe(controllaCampoEmail(dialogo(), casella, nome), casella);
}
