#include "national/communications/cnog.h"

#include "core/setting_names.h"
#include "platform/values/ansi.h"
#include "platform/values/files.h"
#include "platform/values/long_work.h"
#include "registers/common/people/member.h"
#include "registers/common/people/tax_code.h"
#include "registers/common/status/discipline.h"
#include "registers/common/status/sections.h"
#include "registers/common/status/status_conditions.h"

namespace {

struct Provvedimento
{
    QString nome;
    QDate giorno;
};

std::vector<ColonnaFoglio> colonne()
{
    std::vector<ColonnaFoglio> tutte;
    for (const QString &nome :
         u"COGNOME NOME DATA_NASCITA COMUNE_NASCITA CODICE_FISCALE MAIL PEC TELEFONO TESSERA DATA_PRIMA_ISCRIZIONE "
         "CATEGORIA DATA_ISCRIZIONE_CATEGORIA PROVVEDIMENTI_DISCIPLINARI DATA_PROVVEDIMENTO DATA_INIZIO_RINUNCIA "
         "DATA_FINE_RINUNCIA DATA_INIZIO_CANCELLAZIONE DATA_FINE_CANCELLAZIONE DATA_PENSIONE DATA_DECESSO "
         "DATA_ISCRIZIONE_REGIONE INDIRIZZO CAP COMUNE PROVINCIA NAZIONE"_s.split(u' '))
        tutte.push_back({nome, nome.startsWith(u"DATA_") ? Formato::Data
                               : nome == u"TESSERA"      ? Formato::Numero
                                                         : Formato::Testo});
    return tutte;
}

int mesiInteri(QDate dal, QDate al)
{
    const int mesi = (al.year() - dal.year()) * 12 + al.month() - dal.month();
    return dal.addMonths(mesi) > al ? mesi - 1 : mesi;
}

std::optional<Provvedimento> sospensione(const Sessione &sessione, int cdMatr, QDate oggi)
{
    std::vector<Disciplina::Periodo> periodi = Disciplina::sospensioni(sessione, cdMatr, oggi);
    if (periodi.empty())
        return {};
    std::ranges::sort(periodi, std::greater(),
                      [](const auto &periodo) { return std::pair(periodo.inCorso, periodo.dal); });
    const int pubblicazione = sessione.impostazioni(Impostazioni::PubblicazioneDisciplina);
    for (const Disciplina::Periodo &periodo : periodi) {
        if (!periodo.inCorso && (pubblicazione == 3 || pubblicazione == 5))
            break;
        if (periodo.al().isValid() && periodo.finePubblicazione >= oggi)
            return Provvedimento{QString::asprintf("SOSPESO_%02dMESI", mesiInteri(periodo.dal, periodo.al())),
                                 periodo.dal};
        if (!periodo.al().isValid() && periodo.inCorso)
            return Provvedimento{u"SOSPENSIONE_UFFICIO"_s, periodo.dal};
    }
    return {};
}

// The most severe of those that are still published.
Provvedimento pubblicato(const Sessione &sessione, int cdMatr, QDate radiazione)
{
    const QDate oggi = sessione.dialogo.oggi();
    if (radiazione.isValid() && Disciplina::finePubblicazione(sessione, Disciplina::Radiazione, radiazione) >= oggi)
        return {u"SANZIONATO_RADIAZIONE"_s, radiazione};
    if (const auto sospeso = sospensione(sessione, cdMatr, oggi))
        return *sospeso;
    for (const Record &misura :
         sessione.db.tutte(u"SELECT tipo_provvedimento, dt_chiusura, dt_fine_pub FROM disciplinare WHERE cd_matr = ? "
                           "AND tipo_provvedimento IN (2, 3) ORDER BY 1 DESC, 2 DESC"_s,
                           cdMatr)) {
        const int tipo = misura.intero(0);
        const QDate chiusura = misura.data(1);
        if ((misura.nullo(2) ? Disciplina::finePubblicazione(sessione, tipo, chiusura) : misura.data(2)) >= oggi)
            return {tipo == Disciplina::Censura ? u"SANZIONATO_CENSURA"_s : u"SANZIONATO_AVVERTIMENTO"_s, chiusura};
    }
    return {};
}

// Who is in the list of the pubblicisti and trains to become a professionista.
bool anchePraticante(Database &db, const Record &membro)
{
    return membro.testo(u"SetBis") == u"P"
           || db.esiste(
               u"SELECT 1 FROM praticante WHERE cd_fiscale = ? AND cd_fiscale <> '' AND cd_stato_corr = 'IS'"_s,
               membro.testo(u"cd_fiscale"));
}

QString categoria(Database &db, const Record &membro)
{
    static const QHash<QString, QString> nomi{
        {u"P"_s, u"PRA"_s}, {u"A"_s, u"PRO"_s}, {u"B"_s, u"PUB"_s}, {u"C"_s, u"SPE"_s}, {u"D"_s, u"STRA"_s}};
    const QString sezione = membro.testo(u"Set");
    return sezione == u"B" && anchePraticante(db, membro) ? u"PRA_PUB"_s : nomi.value(sezione);
}

// The latest one, or that for one motive.
QDate cancellazione(const Storia &storia, QStringView motivo = {})
{
    const Storia::Evento *evento = storia.ultimo(
        [&](const Storia::Evento &suo) { return suo.cancella() && (motivo.isEmpty() || suo.motivo == motivo); });
    return evento ? evento->data : QDate();
}

QVariantList riga(const Sessione &sessione, const clsRagioniere &membro, const Storia &storia)
{
    const int cdMatr = membro.intero(u"cd_matr");
    const auto giorno = [](QDate data) { return data.isValid() ? QVariant(data) : QVariant(); };
    const std::vector<Sezioni::Iscrizione> iscrizioni = Sezioni::iscrizioni(sessione, storia);
    const auto sezione = std::ranges::find(iscrizioni, membro.testo(u"Set"), &Sezioni::Iscrizione::sezione);
    const Provvedimento provvedimento = pubblicato(sessione, cdMatr, cancellazione(storia, u"RA"));
    const bool cancellato = membro.testo(u"cd_stato_attuale") == u"CA";
    const QDate decesso = cancellato ? membro.data(u"dt_decesso") : QDate();
    return {membro.valore(u"ds_cognome"),
            membro.valore(u"ds_nome"),
            membro.valore(u"dt_nascita"),
            membro.valore(u"ds_luogo_nascita"),
            membro.valore(u"cd_fiscale"),
            membro.valore(u"ds_internet"),
            membro.valore(u"ds_legalmail"),
            {},
            sessione.db.valore(u"SELECT MIN(numero) FROM tb_tesserini WHERE cd_classe = 'C' AND cd_matr = ?"_s, cdMatr),
            membro.valore(u"dt_prima_iscrizione"),
            categoria(sessione.db, membro),
            giorno(sezione == iscrizioni.end() ? QDate() : sezione->dal),
            provvedimento.nome,
            giorno(provvedimento.giorno),
            {},
            {},
            giorno(cancellato && !decesso.isValid() ? cancellazione(storia) : QDate()),
            {},
            membro.valore(u"dt_iscr_eppi"),
            giorno(decesso),
            {},
            membro.testo(u"ds_ind_res").simplified(),
            membro.valore(u"cd_cap_res"),
            membro.valore(u"ds_comune_res"),
            membro.valore(u"cd_sg_prov_res"),
            membro.testo(u"cd_sg_prov_res") == u"EE" ? u"Estero"_s : u"IT"_s};
}

} // namespace

Cnog::Esito Cnog::elabora(const Sessione &sessione, QDate cancellatiDal, QDate cancellatiAl)
{
    Esito esito{{u"albo"_s, colonne()}};
    const std::vector<Record> scelti = sessione.db.tutte(
        u"SELECT cd_matr FROM ragioniere WHERE cd_stato_attuale IN ('IS', 'SO') OR (cd_stato_attuale = 'CA' "
        "AND %1 BETWEEN ? AND ?) ORDER BY ds_cognome, ds_nome, dt_nascita"_s.arg(
            Stato::ultimoEvento(Stato::decorrenza(u"evento"_s), u"ragioniere.cd_matr"_s,
                                u"evento.cd_tip_evento = 'CA'"_s, sessione.dialogo.oggi())),
        cancellatiDal, cancellatiAl);
    LavoroLungo lavoro(u"Esportazione per CNOG"_s, int(scelti.size()));
    for (const Record &scelto : scelti) {
        lavoro.vaiA(esito.letti++);
        const auto membro = clsRagioniere::cerca(sessione, scelto.intero(0));
        esigi(membro.has_value(), u"Errore imprevisto!"_s);
        const Storia storia = Storia::di(sessione, scelto.intero(0));
        if (cancellazione(storia, u"TR") > membro->DataIscrizione())
            continue;
        const QString chi = u"%1 (%2)"_s.arg(membro->cognomenome(), membro->NumeroIscrizioneEsteso());
        const QDate nascita = membro->data(u"dt_nascita");
        esigi(nascita.isValid(), u"La data di nascita di %1 non è inserita!"_s.arg(chi));
        esigi(nascita.year() >= 1900, u"La data di nascita di %1 non è inserita correttamente!"_s.arg(chi));
        if (!CodiceFiscale::valido(membro->testo(u"cd_fiscale")))
            esito.anomalie += chi + u" Codice fiscale errato!"_s + Comunicazioni::aCapo;
        esito.tabella.righe.push_back(riga(sessione, *membro, storia));
    }
    return esito;
}

QString Cnog::scriviAnomalie(const Cartelle &cartelle, const QString &anomalie)
{
    const bool accanto = QFileInfo(cartelle.programma).isWritable(); // an installed program's folder mostly is not
    const QString percorso = (accanto ? cartelle.programma : Cartelle::temporanea()) + u"AlboCNOG_log.txt"_s;
    scriviFile(percorso, inAnsi(u"SEGNALAZIONE ANOMALIE RISCONTRATE:\r\n\r\n"_s + anomalie));
    return percorso;
}
