#pragma once

// What frmAggMain takes: an update that has been downloaded, verified and unpacked.
struct PacchettoAggiornamento
{
    QString cartella;
};
