#include "letters/engine/show_document.h"

void mostraDocumento(const Sessione &sessione, const DocumentoWord &documento, const QString &titolo)
{
    // The word processor may not have read the one before yet: the next person's must not take its place.
    const QString unico = QString::number(QRandomGenerator::global()->generate64(), 36);
    const QString percorso = Cartelle::temporanea() + u"%1 %2.dotx"_s.arg(titolo, unico);
    documento.salva(percorso);
    sessione.dialogo.mostraDocumento(percorso);
}
