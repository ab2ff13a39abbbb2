#include "registers/common/people/criminal_records.h"

#include "platform/values/ansi.h"
#include "platform/values/files.h"
#include "platform/values/format.h"
#include "platform/values/long_work.h"
#include "registers/common/people/tax_code.h"
#include "ui/save_choice.h"

namespace {

const QString iscritti = u"SELECT ds_cognome, ds_nome, cd_sesso, dt_nascita, ds_luogo_nascita, "
                         "cd_sg_prov_nascita AS provincia, cd_sta_nascita, cd_fiscale FROM ragioniere "
                         "WHERE cd_matr IN (SELECT cd_matr FROM tmp_rag WHERE UserName = ?) "
                         "ORDER BY ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s;
const QString praticanti = u"SELECT ds_cognome, ds_nome, cd_sesso, dt_nascita, ds_luogo_nascita, "
                           "cd_prov_nascita AS provincia, cd_sta_nascita, cd_fiscale FROM praticante "
                           "WHERE cd_matr IN (SELECT matricola FROM tmp_prat WHERE username = ?) "
                           "ORDER BY ds_cognome COLLATE nomi, ds_nome COLLATE nomi"_s;

// Why a person can't be asked for; empty when he can.
QString difetto(Database &db, const Record &persona, bool controllaComune)
{
    const CodiceFiscale::Persona dati{persona.testo(u"ds_cognome"),       persona.testo(u"ds_nome"),
                                      persona.testo(u"cd_sesso"),         persona.data(u"dt_nascita"),
                                      persona.testo(u"ds_luogo_nascita"), persona.testo(u"provincia"),
                                      persona.testo(u"cd_sta_nascita")};
    if (dati.cognome.isEmpty() || dati.nome.isEmpty())
        return u"nominativo incompleto"_s;
    if (dati.sesso.isEmpty())
        return u"sesso mancante"_s;
    if (!dati.nascita.isValid())
        return u"data di nascita mancante"_s;
    if (dati.comune.isEmpty())
        return u"comune di nascita mancante"_s;
    const bool estero =
        dati.provincia == u"EE" || CodiceFiscale::codiceLuogo(persona.testo(u"cd_fiscale")).startsWith(u'Z');
    return controllaComune && !estero && CodiceFiscale::codiceLuogo(db, dati).isEmpty()
               ? u"comune di nascita non trovato"_s
               : QString();
}

// Tax code, surname, name, sex, birth date, then code, name and province of the birthplace.
QString riga(const Record &persona)
{
    QStringList campi{persona.testo(u"cd_fiscale"),
                      persona.testo(u"ds_cognome"),
                      persona.testo(u"ds_nome"),
                      persona.testo(u"cd_sesso"),
                      testoData(persona.data(u"dt_nascita")),
                      CodiceFiscale::codiceLuogo(persona.testo(u"cd_fiscale")),
                      persona.testo(u"ds_luogo_nascita"),
                      persona.testo(u"provincia")};
    return campi.replaceInStrings(u";"_s, u" "_s).join(u';') + u"\r\n"_s;
}

// The lines of the file, and those that say who is left out.
std::pair<QString, QString> esamina(Database &db, const std::vector<Record> &scelti, bool controllaComune)
{
    QString validi;
    QString scartati;
    LavoroLungo lavoro(u"Esportazione per il Casellario Giudiziale"_s, int(scelti.size()));
    for (int fatti = 0; const Record &persona : scelti) {
        lavoro.vaiA(fatti++);
        const QString motivo = difetto(db, persona, controllaComune);
        if (motivo.isEmpty())
            validi += riga(persona);
        else
            scartati += persona.testo(u"ds_cognome") + u' ' + persona.testo(u"ds_nome") + u": "_s + motivo + u"\r\n"_s;
    }
    return {validi, scartati};
}

} // namespace

bool Casellario::esporta(const Sessione &sessione, const QString &percorso, QStringView classe)
{
    const std::vector<Record> scelti = sessione.db.tutte(classe == u"P" ? praticanti : iscritti, sessione.postazione);
    if (scelti.empty()) {
        sessione.dialogo.mostra(u"Attenzione, occorre selezionare almeno un nominativo!"_s, Icona::Avviso);
        return false;
    }
    const QFileInfo file(percorso);
    const QString errori = file.path() + u'/' + file.completeBaseName() + u"_Err.txt"_s;
    chiediSeSostituire(sessione.dialogo, {errori}, percorso);
    const bool controllaComune = sessione.dialogo.conferma(u"Vuoi effettuare un controllo sul comune di nascita?"_s);
    const auto [validi, scartati] = esamina(sessione.db, scelti, controllaComune);
    scriviFile(percorso, inAnsi(validi));
    if (scartati.isEmpty()) {
        QFile::remove(errori); // of an earlier run
        sessione.dialogo.mostra(u"Esportazione terminata"_s);
        return true;
    }
    scriviFile(errori, inAnsi(scartati));
    sessione.dialogo.mostra(u"Nominativi esclusi dal file: %1. L'elenco è in %2"_s.arg(
                                QString::number(scartati.count(u'\n')), QDir::toNativeSeparators(errori)),
                            Icona::Avviso);
    return true;
}
