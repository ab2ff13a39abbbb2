#pragma once

#include "ui/grid_model.h"

// The one grid of the program. In a window with a name it keeps the widths that the user gave its columns.
class Griglia : public QTableView
{
    Q_OBJECT

public:
    explicit Griglia(std::vector<ColonnaGriglia> colonne = {}, QWidget *padre = nullptr);

    // A column that was there before keeps the width that the user gave it.
    void impostaColonne(std::vector<ColonnaGriglia> colonne);
    void mostraColonna(QStringView chiave, bool mostra);
    void impostaAltezza(int minima); // of every row, for cells with pictures
    QList<int> colonneInVista() const; // in the order of the screen

    template<class... V> void mostra(Database &db, const QString &sql, const V &...valori)
    {
        carica(db, sql, Parametri(valori...).valori());
    }
    ModelloGriglia *modello() const { return m_modello; }

    int righe() const { return m_modello->rowCount(); }
    int rigaCorrente() const { return currentIndex().row(); } // -1 without one
    std::optional<Record> corrente() const;
    QList<int> selezionate() const; // rows, in the order of the screen
    void vaiA(int riga);
    // The row whose column holds the value becomes the current one.
    bool vaiA(QStringView chiave, const QVariant &valore);
    void copia() const; // the selected rows, with their headings, to the clipboard
    QSize sizeHint() const override; // wide enough for its columns

signals:
    void rigaCambiata();
    void scelta(); // double click or Enter on a row
    void cellaModificata(int riga, const QString &chiave); // by the user; the model holds the new value

protected:
    void paintEvent(QPaintEvent *evento) override;
    void keyPressEvent(QKeyEvent *evento) override;
    void showEvent(QShowEvent *evento) override;
    void hideEvent(QHideEvent *evento) override;

private:
    void carica(Database &db, const QString &sql, const QVariantList &valori);
    int larghezzaIniziale(const ColonnaGriglia &colonna) const;
    int larghezzaContenuto(int colonna) const;
    void allarga(int colonna);
    void allargaTutte();
    bool ultima(int colonna) const; // stretched: its width is nobody's choice
    void leggiLarghezze();
    void applicaLarghezze();
    QString posto() const; // among the settings of this workstation; empty for a grid without a name

    ModelloGriglia *m_modello;
    QVariantMap m_larghezze; // that the user gave, by column key
    std::vector<int> m_poste; // widths as we set them: another one is the user's
    bool m_mostrata = false;
    int m_rigaPrima = -1; // while the rows change
};
