#pragma once

#include "registers/lists/list_window.h"

namespace Praticanti {

// The columns of every list of trainees. A state that has no text here shows none.
std::vector<ColonnaGriglia> colonneElenco(const QString &numero, const QMap<QString, QString> &stati = {});

// A list of trainees that can be handed to the labels and the prints.
class FinestraPraticanti : public FinestraElenco
{
protected:
    FinestraPraticanti(const Sessione &sessione, const Passaggio &apertura, QWidget *padre);

    void MettiInTmpPrat() const; // the list becomes this workstation's selection
    QPushButton *versoFinestra(const QString &nome, const QString &testo, const QString &finestra);
    QPushButton *stampaPersonalizzata();
    QWidget *etichette();
};

} // namespace Praticanti
