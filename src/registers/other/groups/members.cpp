#include "registers/other/groups/members.h"

#include "platform/database/locks.h"
#include "registers/common/people/web_flag.h"
#include "registers/other/records.h"

using namespace Componenti;

namespace {

void scrivi(const Sessione &sessione, int gruppo, const std::function<void()> &cambio)
{
    const BloccoRecord blocco(sessione.db, u"gruppi"_s, gruppo);
    Transazione transazione(sessione.db);
    cambio();
    FlagWeb::impostaClasse(sessione, u"G", gruppo);
    transazione.conferma();
}

struct Fonte
{
    QString tipo; // empty: the profession
    QString scelta; // the column that says 1 for the first address, 2 for the second
    std::array<std::pair<QString, QString>, 2> indirizzi; // caption and columns
};

const QHash<QString, Fonte> fonti{
    {u"C"_s,
     {{},
      u"fl_recapito"_s,
      {{{u"Studio"_s, u"ds_ind_studio cd_cap_studio ds_comune_studio cd_sg_prov_studio nr_tl_studio nr_fax_studio"_s},
        {u"Abitazione"_s, u"ds_ind_res cd_cap_res ds_comune_res cd_sg_prov_res nr_tl_res nr_fax_res"_s}}}}},
    {u"P"_s,
     {u"Praticante"_s,
      u"fl_recapito_pr"_s,
      {{{u"Studio"_s, u"ds_ind_studio_prof ds_cap_prof ds_comune_prof ds_prov_prof ds_tel_prof"_s},
        {u"Residenza"_s, u"ds_ind_res cd_cap_res ds_com_res cd_prov_res ds_tel_res"_s}}}}},
    {u"S"_s,
     {u"Esterno"_s,
      u"fl_recapito_pr"_s,
      {{{u"Abitazione"_s, u"ds_indirizzo_Ab cd_cap_Ab ds_localita_Ab cd_provincia_ab nr_telefono_ab nr_fax_ab"_s},
        {u"Studio"_s, u"ds_indirizzo_St cd_cap_St ds_localita_St cd_provincia_St nr_telefono_St nr_fax_St"_s}}}}},
};

} // namespace

std::optional<QString> Componenti::carica(Database &db, const Componente &chi)
{
    const auto riga = db.primaRiga(u"SELECT ds_carica FROM componenti WHERE "_s + chi.dove().testo, chi.dove().valori);
    return riga ? std::optional(riga->testo(0)) : std::nullopt;
}

void Componenti::aggiungi(const Sessione &sessione, const Componente &chi, const QString &carica)
{
    scrivi(sessione, chi.gruppo, [&] {
        esigi(!scheda(sessione, chi.classe, chi.chiave).nominativo.isEmpty(), u" Il componente e' obbligatorio"_s);
        esigi(!Componenti::carica(sessione.db, chi), u"Questo componente esiste già in questo gruppo!"_s);
        sessione.db.esegui(u"INSERT INTO componenti (cd_gruppo, cd_classe, cd_matr, ds_carica) VALUES (?, ?, ?, ?)"_s,
                           chi.dove().valori, testoONull(carica));
    });
}

void Componenti::cambiaCarica(const Sessione &sessione, const Componente &chi, const QString &carica)
{
    scrivi(sessione, chi.gruppo, [&] {
        sessione.db.aggiorna(u"componenti"_s, {{u"ds_carica"_s, testoONull(carica)}}, chi.dove());
    });
}

void Componenti::togli(const Sessione &sessione, const Componente &chi)
{
    scrivi(sessione, chi.gruppo,
           [&] { sessione.db.esegui(u"DELETE FROM componenti WHERE "_s + chi.dove().testo, chi.dove().valori); });
}

Scheda Componenti::scheda(const Sessione &sessione, const QString &classe, int chiave)
{
    const auto persona = fonti.contains(classe) ? AltriRegistri::leggi(sessione.db, classe, chiave) : std::nullopt;
    if (!persona)
        return {};
    const Fonte fonte = fonti[classe];
    Scheda sua{.tipo = fonte.tipo.isEmpty() ? sessione.edizione.professione : fonte.tipo,
               .nominativo = persona->testo(u"ds_cognome").trimmed() + u' ' + persona->testo(u"ds_nome"),
               .email = persona->testo(u"ds_internet"),
               .pec = persona->testo(u"ds_legalmail")};
    for (size_t i = 0; i < sua.indirizzi.size(); ++i) {
        const auto &[titolo, colonne] = fonte.indirizzi[i];
        sua.indirizzi[i] = {.titolo = titolo, .corrispondenza = persona->testo(fonte.scelta) == QString::number(i + 1)};
        for (const QString &colonna : colonne.split(u' '))
            sua.indirizzi[i].dati << persona->testo(colonna);
    }
    return sua;
}
