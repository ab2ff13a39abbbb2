/*
 * Looks after the code table titolo_studio: the kinds of title, the query for the grid, the search
 * for duplicates and the deletion. A kind is known to the window by its position in tipi(), and
 * tipoDi() leads from a stored row back to that position. The kind is also copied into the rows of
 * the persons who hold a title; allineaTipi(), the callback of tabella(), brings those copies into
 * line with the code table.
 */
#include "registers/qualifications/study_titles.h"

#include "registers/common/codes/code_lists.h"
#include "registers/common/people/web_flag.h"

const std::vector<TitoliStudio::Tipo> &TitoliStudio::tipi()
{
    // The window uses the position as the code of its list entry, 0 for "Diploma" and 2 for
    // "Laurea". The database holds codice instead, so the order may change without touching stored
    // rows.
    static const std::vector<Tipo> tipi{
        {u"Diploma"_s, u"D"_s, {}},          {u"Laurea specialistica"_s, u"L"_s, u"LS"_s},
        {u"Laurea"_s, u"L"_s, u"L"_s},       {u"Diploma universitario"_s, u"U"_s, {}},
        {u"Specializzazione"_s, u"S"_s, {}}, {u"Master"_s, u"M"_s, {}}};
    return tipi;
}

int TitoliStudio::tipoDi(const Record &titolo)
{
    // A class other than LS counts as L, a missing one included: a degree without a class is found
    // at position 2, one with LS at position 1. For kinds that are not degrees the class is not
    // compared.
    const QString classi = titolo.testo(u"tipo_classe") == u"LS" ? u"LS"_s : u"L"_s;
    const auto trovato = std::ranges::find_if(tipi(), [&](const Tipo &tipo) {
        return tipo.codice == titolo.testo(u"tipo_studio") && (!tipo.laurea() || tipo.classi == classi);
    });
    return trovato == tipi().end() ? -1 : int(trovato - tipi().begin());
}

const QStringList &TitoliStudio::specializzazioni()
{
    // The split has to be at the semicolon, as one name contains a comma. The window stores the
    // text itself, so capital and mixed spellings are separate entries, and a renamed one no
    // longer matches the rows that hold its old text.
    static const QStringList elenco =
        u"AERONAUTICA;CHIMICA;CHIMICA CARTARIA;CHIMICA CONCIARIA;CHIMICA INDUSTRIE AGRICOLE;CHIMICA INDUSTRIALE;"
        "CHIMICA NUCLEARE;CHIMICO TINTORE COLORISTA;EDILE;ELETTRONICA INDUSTRIALE;ELETTROTECNICA;"
        "ELETTROTECNICA E AUTOMAZIONE;ELETTRONICA E TELECOMUNICAZIONI;ELETTROMECCANICA;ENERGIA NUCLEARE;"
        "FISICA INDUSTRIALE;GRAFICA;INFORMATICA;INDUSTRIA TINTORIA;MECCANICA;MINERARIA;METALLURGICA;METALMECCANICA;"
        "NAVALE;NAVALMECCANICA;RADIOTECNICA - TELECOMUNICAZIONE;TECNOLOGIA ALIMENTARE;TESSILE;TERMOTECNICA;"
        "TELECOMUNICAZIONI;MECCANICA ELETTRICISTA RAMO MECCANICA;MECCANICA ELETTRICISTA RAMO ELETTRICISTA;"
        "ELETTRICISTA;NON SPECIFICATA;SCONOSCIUTA;Arti Fotografiche;Arti Grafiche;Chimica Conciaria;"
        "Chimica Industriale;Chimica Nucleare;Chimico;Confezione Industriale;Costruzioni Aeronautiche;Cronometria;"
        "Disegno di Tessuti;Edilizia;Elettronica e Telecomunicazioni;Elettronica Industriale;Elettrotecnica;"
        "Elettrotecnica ed Automazione;Energia Nucleare;Fisica Industriale;Industria Cartaria;Industrie Cerealicole;"
        "Industria Mineraria;Industria Navalmeccanica;Industria Ottica;Industria Tessile;Industria Tintoria;"
        "Industrie Metalmeccaniche;Informatica;Maglieria;Materie Plastiche;Meccanica (precedente ordinamento);"
        "Meccanica (nuovo ordinamento);Meccanica di Precisione;Metallurgia;Tecnologie Alimentari;Telecomunicazioni;"
        "Termotecnica;Tessile con Specializzazione nella confezione industriale;"
        "Tessile con Specializzazione nella produzione dei tessili;Costruzioni, Ambiente e Territorio"_s.split(u';');
    return elenco;
}

QString TitoliStudio::elenco(bool soloInUso)
{
    QString descrizioni;
    // Each pair becomes a quoted literal of the CASE below, so neither code nor text may contain a
    // single quote. SQL also wants at least one WHEN there.
    for (const VoceLista &voce : Elenchi::tipiLaurea())
        descrizioni += u" WHEN '%1' THEN '%2'"_s.arg(voce.codice.toString(), voce.testo);
    const QString inUso = soloInUso ? u"AND cd_titolo IN (SELECT cd_titolo FROM titolo_studio_rag "
                                      "UNION SELECT cd_titolo FROM titolo_studio_prat) "_s
                                    : QString();
    // Leaves out number 0 and titles whose kind is empty or null, since a null compared with <> is
    // not true either.
    return u"SELECT rowid AS riga, *, CASE tipo_studio WHEN 'D' THEN 'Diploma' WHEN 'L' THEN 'Laurea' WHEN 'U' THEN "
           u"'Diploma di "
           u"Laurea' "
           "WHEN 'S' THEN 'Specializzazione' WHEN 'M' THEN 'Master' END AS Tipo, "
           "CASE tipo_laurea "_s
           + descrizioni
           + u" END AS TipoLaurea, (SELECT Tipo FROM tb_lauree WHERE codice = codice_classe) AS tipo_classe "
             "FROM titolo_studio WHERE cd_titolo > 0 AND tipo_studio <> '' "_s
           + inUso + u"ORDER BY tipo_studio, ds_titolo"_s;
}

bool TitoliStudio::esiste(Database &db, const QString &tipo, const QString &descrizione)
{
    return db.esiste(u"SELECT 1 FROM titolo_studio WHERE tipo_studio = ? AND ds_titolo = ?"_s, tipo, descrizione);
}

RigheTabella TitoliStudio::tabella(const Sessione &sessione)
{
    // The callback keeps a reference to the session, which has to outlive the rows returned here.
    return {.nome = u"titolo_studio"_s, .numero = u"cd_titolo"_s, .insieme = [&sessione] { allineaTipi(sessione); }};
}

int TitoliStudio::allineaTipi(const Sessione &sessione)
{
    int allineati = 0;
    // Members and trainees are handled apart because a key tells who is meant only together with
    // its class.
    for (const auto &[classe, possedute] :
         {std::pair{u"C"_s, u"titolo_studio_rag"_s}, {u"P"_s, u"titolo_studio_prat"_s}}) {
        QVariantList chi;
        // IS NOT also catches a copy that is null, which <> would pass over. A title with an empty
        // kind leaves its holders as they are. RETURNING gives the keys of the changed rows alone,
        // so holders whose kind was right already are not marked for the web.
        for (const Record &persona : sessione.db.tutte(
                 u"UPDATE %1 AS sua SET tipo_studio = t.tipo_studio FROM titolo_studio t WHERE t.cd_titolo = "
                 "sua.cd_titolo AND t.tipo_studio <> '' AND sua.tipo_studio IS NOT t.tipo_studio RETURNING cd_matr"_s
                     .arg(possedute)))
            chi << persona.valore(0);
        FlagWeb::impostaTutti(sessione, classe, chi);
        allineati += int(chi.size());
    }
    return allineati;
}

void TitoliStudio::elimina(Database &db, int codice)
{
    // The two checks and the deletion share one transaction: a title found in use leaves it before
    // conferma(), with nothing deleted.
    Transazione transazione(db);
    esigi(!db.esiste(u"SELECT 1 FROM titolo_studio_rag WHERE cd_titolo = ?"_s, codice),
          u"Impossibile eliminare, sono presenti dei professionisti aventi il seguente Titolo di Studio"_s, {},
          Icona::Informazione);
    esigi(!db.esiste(u"SELECT 1 FROM titolo_studio_prat WHERE cd_titolo = ?"_s, codice),
          u"Impossibile eliminare, sono presenti dei praticanti aventi il seguente Titolo di Studio"_s, {},
          Icona::Informazione);
    db.esegui(u"DELETE FROM titolo_studio WHERE cd_titolo = ?"_s, codice);
    transazione.conferma();
}
