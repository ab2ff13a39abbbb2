#pragma once

#include "platform/database/schema.h"
#include "platform/values/euro.h"
#include "platform/values/format.h"
#include "platform/values/refusal.h"

#include <QButtonGroup>

// A box that shows and gives a value as the database keeps it; Null when it is empty. Asked for a value that it can't
// read, in whatever type, it throws a Rifiuto: a typing error never becomes Null.
class Campo
{
public:
    virtual ~Campo() = default;
    virtual QVariant valore() const = 0;
    virtual void imposta(const QVariant &valore) = 0;
    virtual QWidget *widget() = 0;
    void svuota() { imposta({}); }
    // The value alone, like a line on a page: it can be selected and copied, not changed.
    virtual void soloLettura(bool si);
    bool inSolaLettura() const { return m_soloLettura; }
    bool scrivibile() const; // not read-only, disabled or hidden; a tab that is not in front hides nothing
    void segnaObbligatorio(bool si); // only the mark; it shows while the box can be written in

    virtual bool errato() const { return false; } // what was typed is no value of its kind
    void seErrato(const QString &testo) { m_seErrato = testo; } // what to say then
    void esigiLeggibile() const; // but nobody is refused for a box that he can't reach

protected:
    QString m_seErrato = u"Valore non valido !"_s;

private:
    void mostraSegno();

    bool m_soloLettura = false;
    bool m_obbligatorio = false;
    QWidget *m_segno = nullptr;
};

// The control has this name, or is the box of this column.
bool siChiama(const QObject *controllo, const QString &nome);

class CampoTesto : public QLineEdit, public Campo
{
public:
    explicit CampoTesto(int dimensione = 0, QWidget *padre = nullptr);
    // What was typed, without blanks around it.
    QString testo() const { return text().trimmed(); }
    void soloMaiuscole(); // turns letters into capitals while typing
    void accetta(const QString &forma); // takes only what fits the regular expression
    QVariant valore() const override;
    void imposta(const QVariant &valore) override;
    QWidget *widget() override { return this; }
    QSize sizeHint() const override; // as wide as what it takes
};

class CampoMemo : public QPlainTextEdit, public Campo
{
public:
    explicit CampoMemo(QWidget *padre = nullptr);
    QVariant valore() const override;
    void imposta(const QVariant &valore) override { setPlainText(valore.toString()); }
    QWidget *widget() override { return this; }
};

// A day as dd/mm/yyyy. "1/2/24" and "010224" are understood when the box is left.
class CampoData : public QLineEdit, public Campo
{
public:
    explicit CampoData(QWidget *padre = nullptr);
    QDate data() const; // invalid when empty
    void impostaData(QDate data) { setText(testoData(data)); }
    bool valida() const { return dataDaTesto(text()).isValid(); } // holds a day; never throws
    bool vuoto() const { return text().trimmed().isEmpty(); }
    bool errato() const override { return !vuoto() && !valida(); }
    QVariant valore() const override;
    void imposta(const QVariant &valore) override;
    QWidget *widget() override { return this; }
    void soloLettura(bool si) override;
};

class CampoEuro : public QLineEdit, public Campo
{
public:
    explicit CampoEuro(QWidget *padre = nullptr);
    std::optional<Euro> importo() const; // nothing when empty
    bool errato() const override { return !text().trimmed().isEmpty() && !Euro::daTesto(text()); }
    void impostaImporto(Euro importo) { setText(importo.testo()); }
    QVariant valore() const override;
    void imposta(const QVariant &valore) override;
    QWidget *widget() override { return this; }
};

class CampoNumero : public QLineEdit, public Campo
{
public:
    explicit CampoNumero(int decimali = 0, QWidget *padre = nullptr);
    int intero() const { return valore().toInt(); }
    bool errato() const override { return !text().trimmed().isEmpty() && letto().isNull(); }
    QVariant valore() const override;
    void imposta(const QVariant &valore) override;
    QWidget *widget() override { return this; }

private:
    QVariant letto() const;

    int m_decimali;
};

class CampoSpunta : public QCheckBox, public Campo
{
public:
    explicit CampoSpunta(const QString &testo = {}, QWidget *padre = nullptr) : QCheckBox(testo, padre) { }
    QVariant valore() const override { return int(isChecked()); }
    void imposta(const QVariant &valore) override { setChecked(valore.toInt() != 0); }
    QWidget *widget() override { return this; }
};

// A list of texts, each with the code that the database keeps.
class CampoLista : public QComboBox, public Campo
{
public:
    explicit CampoLista(QWidget *padre = nullptr);
    void aggiungi(const QString &testo, const QVariant &codice) { addItem(testo, codice); }
    bool scelto() const { return currentIndex() >= 0; }
    QVariant codice() const { return currentData(); }
    QVariant valore() const override;
    void imposta(const QVariant &codice) override;
    QWidget *widget() override { return this; }
    void soloLettura(bool si) override;
    void ancheAltro(); // also takes a text that it doesn't list

protected:
    void paintEvent(QPaintEvent *evento) override;
    void wheelEvent(QWheelEvent *evento) override;
};

// A few choices, all in sight, each with its code.
class CampoOpzioni : public QWidget, public Campo
{
    Q_OBJECT

public:
    // A code that is none of them shows the usual one, if there is one.
    explicit CampoOpzioni(const std::vector<std::pair<QString, QString>> &scelte, const QString &usuale = {},
                          Qt::Orientation verso = Qt::Vertical);
    QVariant valore() const override;
    void imposta(const QVariant &codice) override;
    QWidget *widget() override { return this; }
    void soloLettura(bool si) override;

signals:
    void cambiata();

private:
    QButtonGroup m_gruppo;
    QStringList m_codici;
    int m_usuale;
};

// The fields of one table: each gets its box from the type and its length from the size of its column.
class CampiTabella
{
public:
    explicit CampiTabella(const TabellaSchema *tabella) : m_tabella(tabella) { }

    // The box for a column, with the name the control is known by. Other boxes can be given for it, a list for a code
    // for instance.
    template<class C = Campo> C *crea(const QString &colonna, const QString &nome = {})
    {
        return dynamic_cast<C *>(aggiungi(colonna, nuovo(colonna), nome));
    }
    template<class C> C *usa(const QString &colonna, C *campo, const QString &nome = {})
    {
        aggiungi(colonna, campo, nome);
        return campo;
    }

    template<class Riga> void mostra(const Riga &riga)
    {
        for (const auto &[colonna, campo] : m_campi)
            campo->imposta(riga.valore(QStringView(colonna)));
        ricorda();
    }
    void svuota();
    QVariantMap valori() const;
    // What the user has changed since mostra(). A value that its box can't show counts as unchanged.
    QVariantMap cambiati() const;
    void soloLettura(bool si) const;
    template<class C = Campo> C *campo(const QString &colonna) const
    {
        return &dynamic_cast<C &>(*m_campi.at(colonna));
    }
    QVariant valore(const QString &colonna) const { return campo(colonna)->valore(); }
    std::vector<Campo *> tutti() const;

private:
    void ricorda();
    Campo *nuovo(const QString &colonna) const;
    Campo *aggiungi(const QString &colonna, Campo *campo, const QString &nome);

    const TabellaSchema *m_tabella;
    std::map<QString, Campo *> m_campi;
    QVariantMap m_mostrati;
};
