#include "protocol/directory/people_sql.h"

#include "protocol/service/parties.h"
#include "registers/common/people/person_class.h"

namespace Protocollo {

namespace {

SqlParte persona(const QString &classe, const QString &aVideo, const QString &numero,
                 IndirizzoPostale::Tipo senzaScelta)
{
    using enum IndirizzoPostale::Parte;
    const QString nome = u"COALESCE(ds_cognome, '') || ' ' || COALESCE(ds_nome, '')"_s;
    const SqlPosta posta(classe, {SqlPosta::Regola::Mai, senzaScelta});
    return {tabellaPersona(classe).nome,
            u"cd_matr"_s,
            nome,
            nome + aVideo,
            nome + u" || iif(cd_matr > 0, COALESCE(' (' || %1 || ')', ''), '')"_s.arg(numero), // applicants have none
            u"NULL"_s,
            u"ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s,
            posta[Via],
            posta[Cap],
            posta[Comune],
            posta[Provincia]};
}

} // namespace

SqlParte SqlParte::di(const Sessione &sessione, const QString &tipo, IndirizzoPostale::Tipo senzaScelta)
{
    const SqlNumIscr numeri = PreparaSQLNumIscr(sessione);
    if (tipo == u"A")
        return persona(u"C"_s, numeri.strSQL_C, u"iif(fl_iscritto_elenco, nr_elenco, nr_collegio)"_s, senzaScelta);
    if (tipo == u"P")
        return persona(u"P"_s, numeri.strSQL_P, u"cd_matr"_s, senzaScelta);
    if (tipo == u"S")
        return persona(u"S"_s, u" || ' (' || cd_matr || ')'"_s, u"cd_matr"_s, senzaScelta);
    if (tipo != u"C")
        throw std::logic_error((u"Tipo di corrispondente sconosciuto: "_s + tipo).toStdString());
    const QString nome = u"denominazione"_s;
    return {u"prot_corrispondenti"_s, u"id"_s,  nome,       nome,          nome, u"attenzione"_s, nome,
            u"indirizzo"_s,           u"cap"_s, u"citta"_s, u"provincia"_s};
}

} // namespace Protocollo
