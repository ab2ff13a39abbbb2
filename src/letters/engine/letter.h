#pragma once

#include "core/session.h"
#include "platform/documents/word_document.h"

struct IndirizzoPostale;

// A letter in the making: the form fields of a template take what the registers know. A field that the template lacks
// is no error; a later value replaces an earlier one. For many letters, fill copies of one that is still empty.
class Lettera
{
public:
    // The template by its name, "LA_Sollecito.doc". Throws when it is missing or broken.
    Lettera(const Sessione &sessione, const QString &modello);

    DocumentoWord &documento() { return m_documento; }
    const DocumentoWord &documento() const { return m_documento; }
    const QString &modello() const { return m_modello; }

    // An error in these steps is reported, and leaves a letter that may only be looked at.
    void compila(const std::function<void()> &passi, const QString &sorgente);
    bool completa() const { return m_completa; }

    // Into every field of that name, also with one or two digits behind it: templates number their repetitions.
    void ImpostaFormField(const QString &nome, const QString &valore);
    // Into every field of exactly that name.
    void imposta(const QString &nome, const QString &valore);
    // The same, with the capitals that the settings ask for. A text too long for a field is put in front of it.
    void ScriviFormField(const QString &nome, const QString &valore);

    // The first row of a query, each column with ImpostaFormField; the second, with imposta.
    template<class... V> void ImpostaFormFieldDaSQL(const QString &sql, const V &...valori)
    {
        scorriRiga(m_sessione->db.primaRiga(sql, valori...), &Lettera::ImpostaFormField);
    }
    template<class... V> void impostaDaSQL(const QString &sql, const V &...valori)
    {
        scorriRiga(m_sessione->db.primaRiga(sql, valori...), &Lettera::imposta);
    }
    // The first row of a query, each column into the field of its name with ScriviFormField. Several copies also fill
    // the fields that end in _1, _2 ... up to their number.
    template<class... V> void InserisciFormFieldDaSQL(const QString &sql, int copie, const V &...valori)
    {
        inserisciRiga(sql, Parametri(valori...).valori(), copie);
    }
    void scriviProtocollo(const QString &numero); // "Prot. n. 12" on a line of its own, or nothing
    // Salutation, articles and endings by sex: "M", or the female forms.
    void InserisciFormFieldSaluti(QStringView sesso, const QString &suffisso = {});
    static QString conPresso(const IndirizzoPostale &indirizzo); // the street, under the "c/o" where there is one
    // Where a person wants his mail.
    void InserisciFormFieldRecapito(const QString &classe, int chiave, const QString &suffisso = {});
    void InserisciFormFieldTitoliStudio(int cdMatr);
    // The supervisors of a trainee: the latest and the one before.
    void InserisciFormFieldCambiStudio(int cdMatr);

private:
    QList<int> campi(const QString &nome) const;
    // What a field does not take is told, and the letter goes on.
    void scrivi(int campo, const QString &valore);
    void scorriRiga(const std::optional<Record> &riga, void (Lettera::*scrivi)(const QString &, const QString &));
    void scriviTitoloPrecedente(const Record &professionista);
    void inserisciRiga(const QString &sql, const QVariantList &valori, int copie);

    const Sessione *m_sessione;
    QString m_modello;
    DocumentoWord m_documento;
    bool m_completa = true;
};
