/*
 * Reads the protocol's settings into one value and writes them back. leggi and salva go through
 * the same list of simple settings, while dates, stamp, access codes and the preservation account
 * have their own steps. salva does its checks and its question first, then writes inside one
 * transaction that is confirmed on its last line.
 */
#include "protocol/prints/settings/parameters.h"

#include "core/setting_names.h"
#include "platform/preservation/service.h"
#include "protocol/service/access_codes.h"
#include "protocol/service/rights.h"

namespace Protocollo {

namespace {

using namespace Impostazioni;

// Stored under the name of ProtocolloAnnotazioniExt, beside that setting's own value.
const Nota utentiAbilitati{ProtocolloAnnotazioniExt.nome};

// The settings have different types, so they sit in a tuple and the action must be generic. One
// added here is both read and saved; semplici must then hold its name, or salva would write the
// type's default value.
template<class Azione> void perOgniSemplice(Azione azione)
{
    std::apply([&](const auto &...impostazioni) { (azione(impostazioni), ...); },
               std::tuple(ProtocolloInformatico, ProtSviluppoListe, ProtocolloSicurezza, ProtocolloScanner,
                          ProtocolloRgpOggi, ProtocolloEtichetteWord, ProtocolloNumeroSuccessivo,
                          ProtocolloNoCorrispondenti, ProtocolloMailto, ProtocolloAnnotazioni,
                          ProtocolloFascicoliMultipli, ProtocolloAccountNotifiche, ProtocolloWorkflow,
                          ProtocolloAnnotazioniExt, ProtocolloArgomentiMultilivello, ProtocolloPercorsoI,
                          ProtocolloEliminaFileDopoConferma, ConservazioneIndirizzo));
}

// As ParametriSegnatura::leggi reads it.
QString testoSegnatura(const ParametriSegnatura &segnatura)
{
    // The first three parts are filled with blanks when unused, so that the ones after them keep
    // their places. Mode N at 20 and 30 gives "N|20|30", followed by eml, sovrascrivi and
    // aggiunta.
    QString modo = segnatura.modo == u"M" ? u"M| | "_s : u" | | "_s;
    if (segnatura.modo == u"N") {
        esigi(segnatura.orizzontale != 0 && segnatura.verticale != 0,
              u"Coordinate errate per la posizione della segnatura sul PDF"_s, u"mskPosX"_s);
        modo = u"N|%1|%2"_s.arg(segnatura.orizzontale).arg(segnatura.verticale);
    } else if (segnatura.modo == u"T") {
        // value gives an empty name for an index outside the list, so a position that was not
        // selected is refused below.
        const QString posizione = posizioniSegnatura().value(segnatura.posizione);
        esigi(!posizione.isEmpty(), u"Occorre selezionare la posizione della segnatura sul PDF"_s,
              u"cmbPosSegnaturaPDF"_s);
        esigi(segnatura.corpo != 0, u"Dimensione del font errato per la segnatura sul PDF"_s, u"mskFontSize"_s);
        // The rule looks at the name, not the index: "Centrato" and "Alto-Centrato" both contain
        // the word. Changing a name in posizioniSegnatura can change what is accepted here.
        esigi(segnatura.aggiunta.isEmpty() || !posizione.contains(u"centrato", Qt::CaseInsensitive),
              u"Non è ammessa la posizione centrale della segnatura in presenza di dati aggiuntivi!"_s,
              u"cmbPosSegnaturaPDF"_s);
        modo = u"T|%1|%2"_s.arg(segnatura.posizione).arg(segnatura.corpo);
    }
    return QStringList{modo, segnatura.eml, QString::number(segnatura.sovrascrivi), segnatura.aggiunta}.join(u'|');
}

} // namespace

ParametriProtocollo ParametriProtocollo::leggi(const Sessione &sessione)
{
    const clsVekGenerali &impostazioni = sessione.impostazioni;
    ParametriProtocollo parametri{.primoRegistro = impostazioni(DataProtocolloInformatico),
                                  .inizioUnita = DataUnitaOrganizzative(sessione),
                                  .utentiAnnotazioni = impostazioni(utentiAbilitati),
                                  .segnatura = ParametriSegnatura::leggi(impostazioni(ProtocolloSegnatura)),
                                  .servizio = LeggiParamSdC(sessione)};
    perOgniSemplice([&](const auto &quale) { parametri.semplici[quale.nome.toString()] = impostazioni(quale); });
    for (const CodiceDiAccesso &codice : codiciDiAccesso())
        parametri.codici[codice.impostazione.nome.toString()] = leggiCodice(sessione, codice.impostazione);
    return parametri;
}

void ParametriProtocollo::salva(const Sessione &sessione) const
{
    const QString indirizzo = semplici[ConservazioneIndirizzo.nome.toString()].toString();
    esigi(indirizzo.isEmpty() || Conservazione::indirizzoValido(indirizzo),
          u"L'indirizzo del servizio di conservazione deve cominciare con https://"_s, u"txtIndirizzoSdC"_s);
    // Composed before the transaction because it also checks the stamp's fields.
    const QString opzioniSegnatura = testoSegnatura(segnatura);
    proseguiSe(
        primoRegistro.isValid()
            || !senzaPrimoRegistro(sessione, semplici[ProtocolloInformatico.nome.toString()].toInt())
            || sessione.dialogo.confermaConNo(
                u"Senza la data del primo registro giornaliero nessun giorno viene mai chiuso, e non c'è nulla da "
                "inviare in conservazione. Salvare ugualmente?"_s,
                {}, Icona::Avviso),
        u"mskDataRGP"_s);

    clsVekGenerali &impostazioni = sessione.impostazioni;
    Transazione transazione(sessione.db);
    // The account is written only if it differs from the saved one.
    if (servizio != LeggiParamSdC(sessione))
        SalvaParamSdC(sessione, servizio);
    perOgniSemplice([&](const auto &quale) {
        // The value is converted to the type that reading the setting gives; decltype works that
        // out without reading it. This map is const, so a missing name gives an empty value and
        // isn't inserted.
        impostazioni.imposta(quale, qvariant_cast<decltype(impostazioni(quale))>(semplici[quale.nome.toString()]));
    });
    impostazioni.imposta(DataProtocolloInformatico, primoRegistro);
    impostazioni.ScriviByNome(ProtocolloUnitaOrganizzative.nome.toString(), inizioUnita.toString(Qt::ISODate),
                              u"Data di partenza"_s);
    impostazioni.imposta(utentiAbilitati, utentiAnnotazioni);
    impostazioni.imposta(ProtocolloSegnatura, opzioniSegnatura);
    for (const auto &[nome, codice] : codici.asKeyValueRange())
        salvaCodice(sessione, {nome}, codice);
    // Must stay last, so that a failure in any write above leaves the transaction unconfirmed.
    transazione.conferma();
}

bool senzaPrimoRegistro(const Sessione &sessione, int modo)
{
    // Mode 0 means switched off, as the first choice of that setting. With mode 1 or 2 the answer
    // depends on whether prot_rgp has a row yet.
    return modo != 0 && !sessione.db.esiste(u"SELECT 1 FROM prot_rgp"_s);
}

const QStringList &posizioniSegnatura()
{
    // The index is what testoSegnatura saves: "DX-Basso" with size 10 is written as "T|4|10".
    // Reordering the names would change the meaning of saved settings.
    static const QStringList nomi{u"Centrato"_s,    u"Alto-SX"_s,     u"Alto-Centrato"_s,
                                  u"DX-Centrato"_s, u"DX-Basso"_s,    u"Fondo-Centrato"_s,
                                  u"Fondo-SX"_s,    u"SX-Centrato"_s, u"SX-Alto"_s};
    return nomi;
}

bool imponiFascicoliMultipli(const Sessione &sessione)
{
    const bool inUso = sessione.db.esiste(u"SELECT 1 FROM prot_reg_fascicoli"_s);
    // Written only when it isn't on already; the answer depends on the files in use, not on
    // whether anything was changed.
    if (inUso && !sessione.impostazioni(ProtocolloFascicoliMultipli))
        sessione.impostazioni.imposta(ProtocolloFascicoliMultipli, true);
    return inUso;
}

} // namespace Protocollo
