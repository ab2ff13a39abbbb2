#include "mail/cards/cards.h"

#include "platform/values/refusal.h"
#include "registers/common/people/person_class.h"

namespace Tesserini {

namespace {

void esigiUnicoValido(Database &db, const QString &classe, int cdMatr, bool smartCard, bool cns, int tranne)
{
    esigi(!db.esiste(u"SELECT 1 FROM tb_tesserini WHERE cd_classe = ? AND cd_matr = ? AND NOT fl_annullato "
                     "AND fl_smartcard = ? AND fl_cns = ? AND numero <> ?"_s,
                     classe, cdMatr, smartCard, cns, tranne),
          u"Attenzione, esiste gia` un tesserino valido! Annullare il tesserino valido prima di inserirne un altro"_s,
          {}, Icona::Avviso);
}

void esigiNumeroLibero(Database &db, const QString &classe, int numero)
{
    esigi(numero > 0, u"Il numero del tesserino deve essere maggiore di zero!"_s, u"numero"_s, Icona::Avviso);
    esigi(!db.esiste(u"SELECT 1 FROM tb_tesserini WHERE cd_classe = ? AND numero = ?"_s, classe, numero),
          u"Attenzione, esiste gia` un tesserino con questo numero!"_s, u"numero"_s, Icona::Avviso);
}

void esigiData(const QVariant &data)
{
    esigi(!data.isNull(), u"Inserire la data di riferimento"_s, u"dt_tesserino"_s, Icona::Avviso);
}

} // namespace

RigheTabella tabella(const QString &classe, int cdMatr)
{
    return {.nome = u"tb_tesserini"_s,
            .proprietario = {{u"cd_classe"_s, classe}, {u"cd_matr"_s, cdMatr}},
            .ordine = u"numero DESC"_s};
}

qint64 rilascia(Database &db, const QString &classe, int cdMatr, QVariantMap valori)
{
    Transazione transazione(db);
    const TabellaPersona persone = tabellaPersona(classe);
    esigi(db.esiste(u"SELECT 1 FROM %1 WHERE %2 = ?"_s.arg(persone.nome, persone.chiave), cdMatr),
          u"Il record è stato cancellato da un altro utente."_s);
    esigiUnicoValido(db, classe, cdMatr, valori.value(u"fl_smartcard"_s).toBool(), valori.value(u"fl_cns"_s).toBool(),
                     -1);
    if (valori.value(u"numero"_s).toInt() == 0)
        valori[u"numero"_s] =
            db.valore(u"SELECT MAX(numero) FROM tb_tesserini WHERE cd_classe = ?"_s, classe).toInt() + 1;
    esigiNumeroLibero(db, classe, valori[u"numero"_s].toInt());
    esigiData(valori.value(u"dt_tesserino"_s));
    const qint64 riga = tabella(classe, cdMatr).aggiungi(db, valori);
    transazione.conferma();
    return riga;
}

qint64 modifica(Database &db, Record &letto, const QVariantMap &cambiati)
{
    const auto nuovo = [&](const QString &colonna) { return cambiati.value(colonna, letto.valore(colonna)); };
    const QString classe = letto.testo(u"cd_classe");
    const int cdMatr = letto.intero(u"cd_matr");
    Transazione transazione(db);
    const bool altroGenere =
        cambiati.contains(u"fl_annullato"_s) || cambiati.contains(u"fl_smartcard"_s) || cambiati.contains(u"fl_cns"_s);
    if (altroGenere && !nuovo(u"fl_annullato"_s).toBool())
        esigiUnicoValido(db, classe, cdMatr, nuovo(u"fl_smartcard"_s).toBool(), nuovo(u"fl_cns"_s).toBool(),
                         letto.intero(u"numero"));
    if (cambiati.contains(u"numero"_s))
        esigiNumeroLibero(db, classe, nuovo(u"numero"_s).toInt());
    esigiData(nuovo(u"dt_tesserino"_s));
    tabella(classe, cdMatr).modifica(db, letto, cambiati);
    transazione.conferma();
    return letto.lungo(u"riga");
}

} // namespace Tesserini
