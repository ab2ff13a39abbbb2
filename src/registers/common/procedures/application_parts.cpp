/*
 * Builds the pieces that application forms share: the group with dates and protocol number, the
 * lists of sexes and institutes, and the menu entries for the tables behind such lists. collega
 * hands a person's boxes to one CampiPersona and has it react when some of them are left. It finds
 * the boxes by column name, so the form must have created them first. Nothing is kept here between
 * calls: the window, the fields and the optional belong to the caller.
 */
#include "registers/common/procedures/application_parts.h"

#include "core/menu_bar.h"
#include "ui/lists.h"

Elemento ModuloDomanda::estremi(CampiTabella &dati)
{
    const auto data = [&dati](const QString &colonna, const QString &nome) {
        auto *campo = dati.crea<CampoData>(colonna, nome);
        campo->seErrato(u"Data non corretta!"_s);
        return campo;
    };
    auto *numero = dati.crea<CampoTesto>(u"nr_protocollo"_s, u"numproto"_s);
    // Room for eighteen average characters, measured in the field's own font.
    numero->setMinimumWidth(numero->fontMetrics().averageCharWidth() * 18);
    return Gruppo{u"Estremi della domanda", Quadro{{{u"Data di in&vio", data(u"cd_data_pres"_s, u"datainvio"_s)},
                                                    {u"Data &protocollo", data(u"dt_protocollo"_s, u"dataprot"_s)},
                                                    {u"Nu&mero di protocollo", numero}}}};
}

CampoLista *ModuloDomanda::listaSesso()
{
    return nuovaLista({{u"M"_s, u"M"_s}, {u"F"_s, u"F"_s}});
}

void ModuloDomanda::caricaIstituti(CampoLista *lista, Database &db)
{
    // The choice is read before the refill and put back after it, so a reload leaves the form as
    // the user had it.
    const QVariant scelto = lista->valore();
    riempiLista(lista, db, u"SELECT istituto FROM istituti ORDER BY istituto"_s);
    lista->imposta(scelto);
    // Counted after the refill. The same list comes by again on a reload, so both branches set
    // both texts, and the hint goes away once there is an institute.
    const bool nessuno = lista->count() == 0;
    lista->setPlaceholderText(nessuno ? u"Menu in alto, \"Istituti...\""_s : u" "_s);
    lista->setToolTip(nessuno ? u"Non c'è ancora nessun istituto: si inserisce dal menu in alto, \"Istituti...\""_s
                              : QString());
}

void ModuloDomanda::collega(Finestra &finestra, std::optional<CampiPersona> &aiuto, const CampiTabella &persona,
                            const Colonne &colonne)
{
    auto *comune = persona.campo<CampoTesto>(u"ds_luogo_nascita"_s);
    auto *codice = persona.campo<CampoTesto>(u"cd_fiscale"_s);
    auto *cap = persona.campo<CampoTesto>(u"cd_cap_res"_s);
    // The optional is filled before the handlers below are set, because they dereference it
    // without a test. They hold a reference to the optional itself, not to its present content.
    aiuto.emplace(finestra.sessione(), &finestra,
                  CampiPersona::Caselle{.cognome = persona.campo(u"ds_cognome"_s),
                                        .nome = persona.campo(u"ds_nome"_s),
                                        .sesso = persona.campo(u"cd_sesso"_s),
                                        .nascita = persona.campo(u"dt_nascita"_s),
                                        .comune = comune,
                                        .provincia = persona.campo(colonne.provinciaNascita),
                                        .stato = persona.campo(u"cd_sta_nascita"_s),
                                        .codiceFiscale = codice,
                                        .cap = cap,
                                        .comuneResidenza = persona.campo(colonne.comuneResidenza),
                                        .provinciaResidenza = persona.campo(colonne.provinciaResidenza)});
    finestra.quandoLascia(cap, [&aiuto] { aiuto->capLasciato(); });
    finestra.quandoLascia(comune, [&aiuto] { aiuto->comuneLasciato(); });
    finestra.quandoLascia(codice, [&aiuto] { aiuto->codiceLasciato(); });
    // Fifteen capital Ms are enough for the sixteen characters of a tax code, as few letters are
    // as wide as an M.
    codice->setMinimumWidth(finestra.fontMetrics().horizontalAdvance(u'M') * 15);
}

// True for all client codes but one, an empty code included.
bool ModuloDomanda::nomiInMaiuscolo(const Sessione &sessione)
{
    return sessione.collegio.codiceCliente != u"TAR-VO";
}

void ModuloDomanda::voceTabella(Finestra &finestra, QMenu *menu, const Comando &comando, const QString &tabella,
                                const std::function<void()> &ricarica)
{
    // The entry outlives this call, so table name and reload function are copied into it; the
    // window is held by reference and must outlive the menu. The reload follows whether or not
    // anything was changed in the table.
    voceMenu(finestra, menu, comando.nome, comando.testo, tabella, [&finestra, tabella, ricarica] {
        Catalogo::apri(finestra.sessione(), tabella, {}, &finestra);
        ricarica();
    });
}

// Both entries get the same reload, which therefore has to refill whatever depends on either
// table.
void ModuloDomanda::vociDestinazioni(Finestra &finestra, QMenu *menu, const std::function<void()> &ricarica)
{
    voceTabella(finestra, menu, {u"mnuIstituti"_s, u"&Istituti..."_s}, u"frmIstitutiAutocert"_s, ricarica);
    voceTabella(finestra, menu, {u"mnuComuni"_s, u"&Comuni..."_s}, u"frmComuniAutocert"_s, ricarica);
}
