#include "prints/lists/change_card.h"

#include "platform/values/format.h"

using Variazioni::TipoScheda;

namespace {

QString senzaCoda(QString testo)
{
    while (testo.endsWith(u' '))
        testo.chop(1);
    return testo;
}

// A code that its table lacks is one blank.
QString cerca(Database &db, const QString &sql, const QVariant &codice)
{
    const auto riga = db.primaRiga(sql, codice);
    return riga ? senzaCoda(riga->testo(0)) : u" "_s;
}

QStringList testi(const Record &riga, const QStringList &colonne)
{
    QStringList valori;
    for (const QString &colonna : colonne)
        valori << senzaCoda(riga.testo(QStringView(colonna)));
    return valori;
}

// "studio" or "res"
QStringList recapito(Database &db, const Record &riga, const QString &quale)
{
    QStringList valori = testi(riga, {u"ds_ind_"_s + quale, u"ds_comune_"_s + quale, u"cd_sg_prov_"_s + quale,
                                      u"cd_cap_"_s + quale, u"nr_tl_"_s + quale, u"nr_fax_"_s + quale});
    valori.insert(4, cerca(db, u"SELECT ds_regione FROM tb_italia_prov WHERE cd_sg_prov = ?"_s, valori[2]));
    return valori;
}

QString altriAlbi(Database &db, const Record &riga)
{
    QString testo;
    for (const Riga &albo :
         db.righe(u"SELECT ds_albo FROM altri_albi WHERE albo > 0 AND albo IN (?, ?, ?)"_s, riga.intero(u"cd_ordine1"),
                  riga.intero(u"cd_ordine2"), riga.intero(u"cd_ordine3")))
        testo += senzaCoda(albo.testo(0)) + u" - "_s;
    return testo + u' ';
}

QString nota(TipoScheda tipo, const Record &evento)
{
    const QString giorno = testoData(evento.data(u"giorno"));
    if (tipo == TipoScheda::Cancellazione && evento.testo(u"motivo") == u"RA")
        return u"Radiazione in data "_s + giorno;
    if (tipo != TipoScheda::Sospensione)
        return {};
    if (evento.testo(u"motivo") == u"RS")
        return u"Sospensione revocata in data "_s + giorno;
    const QDate fine = evento.data(u"fine");
    return u"Sospeso dall'Ravi professionale per il periodo dal "_s + testoData(evento.data(u"inizio"))
           + (fine.isValid() ? u" a "_s + testoData(fine) : QString());
}

} // namespace

const QStringList &Variazioni::campiScheda()
{
    static const QStringList nomi =
        u"Tipo Ravi/Elenco Numero Data DtIscrizione Cognome Nome Sex Comune Dtnas Codfiscale Partita NContrib "
        "CodEsattoria IndStudio Citta Prov CAP Regione Tel Fax IndAbita Cittabi Provabi CAPabi Regioneabi Telabi "
        "Faxabi "
        "Titolo AltriAlbi Carica RevConta RevEnte Radia/Sosp"_s.split(u' ');
    return nomi;
}

QStringList Variazioni::scheda_rag(Database &db, TipoScheda tipo, const Record &evento)
{
    const bool elenco = evento.vero(u"elenco");
    QStringList campi{tipo == TipoScheda::Iscrizione      ? u"Iscrizione"_s
                      : tipo == TipoScheda::Cancellazione ? u"Cancellazione"_s
                                                          : u"Variazione"_s,
                      elenco ? u"E"_s : u"A"_s, evento.testo(elenco ? u"nr_elenco" : u"nr_collegio"),
                      testoData(evento.data(u"giorno")),
                      testoData(evento.data(elenco ? u"dt_iscrizione_elenco" : u"dt_iscrizione"))};
    campi << testi(evento, {u"ds_cognome"_s, u"ds_nome"_s, u"cd_sesso"_s, u"ds_luogo_nascita"_s})
          << testoData(evento.data(u"dt_nascita")) << testi(evento, {u"cd_fiscale"_s, u"cd_partita_iva"_s}) << QString()
          << QString() << recapito(db, evento, u"studio"_s) << recapito(db, evento, u"res"_s)
          << cerca(db, u"SELECT titolo FROM titolo WHERE cd_titolo = ?"_s, evento.valore(u"cd_titolo"))
          << altriAlbi(db, evento)
          << cerca(db, u"SELECT ds_tip_evento FROM tb_cariche WHERE cd_tip_evento = ?"_s, evento.valore(u"Carica"))
          << QString() << QString() << nota(tipo, evento);
    static const QRegularExpression separatore(u"\\t|\\r\\n|[\\r\\n]"_s);
    for (QString &campo : campi)
        campo.replace(separatore, u" "_s);
    return campi;
}
