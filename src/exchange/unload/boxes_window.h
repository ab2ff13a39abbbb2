#pragma once

#include "exchange/unload/export_window.h"
#include "ui/fields.h"

#include <QRadioButton>

// What the unloads of members and trainees share: a box for each group of data, saved layouts of them, and the file.
class FinestraScarico : public FinestraEsportazione
{
public:
    using FinestraEsportazione::FinestraEsportazione;

protected:
    QCheckBox *nuovaCasella(int numero, const QString &testo, bool abilitata);
    QCheckBox *casella(int numero) const { return m_caselle.at(numero); }
    // Lays the window out around the boxes; "inTesta" stands before the list of layouts.
    void componi(const Elemento &caselle, const std::optional<Elemento> &inTesta = {});

    virtual QStringList prospetti() const = 0;
    // Sets the boxes; the empty name clears them. False when somebody has deleted it meanwhile.
    virtual bool ApplicaProspetto(const QString &nome) = 0;
    virtual void ScriviProspetto(const QString &nome, bool nuovo) = 0;
    virtual void eliminaProspetto(const QString &nome) = 0;

    virtual QString NomeTabella() const = 0;
    // See Scarico::esegui().
    virtual std::optional<QStringList> scarica(const Scarico::Destinazione &destinazione,
                                               const Scarico::Progresso &progresso) = 0;

private:
    Elemento comandiSelezione();
    Elemento nomeFile();
    void spuntaTutte(bool si);
    void CaricaProspetti(const QString &nome = {});
    void scegliProspetto();
    void SalvaProspetto();
    void sfoglia();
    void avvia();

    std::map<int, QCheckBox *> m_caselle;
    CampoLista *m_prospetti = conNome(u"cmbNomeProspetto"_s, new CampoLista);
    QLineEdit *m_nomeFile = conNome(u"txtNomeFile"_s, new QLineEdit);
    QRadioButton *m_excel = conNome(u"optFile1"_s, new QRadioButton(u"E&xcel"_s));
    QPushButton *m_elimina = nullptr;
    bool m_prospettoModificato = false;
};
