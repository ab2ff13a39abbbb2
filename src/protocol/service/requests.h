#pragma once

// What frmDocumenti takes. The owner is the Passaggio's class and key: C, P, A, G; X and 0 for none.
struct RichiestaDocumenti
{
    QString archivio = u"SC"_s; // cd_proc: SC record, PD discipline, OC conciliation, DE deliberations
    bool visualizza = true;
    bool modifica = false;
    int idDocumento = 0; // this document alone
    int idProcedura = 0; // the documents of this disciplinary procedure or deliberation
    bool curriculum = false; // a new document is a "Curriculum Vitae"
};

namespace Protocollo {
struct PrimaVoce;
}

// What frmProtRegistrazione may take. The Passaggio's operation is the register: IN, OUT or INT. With class C or P, a
// key and a name it opens on the entries of that member or trainee; with class A and a name, on those of the
// correspondent who has the codes given here. It declines when the user may not, or there is no such correspondent.
struct RichiestaProtocollo
{
    QString codiceFiscale;
    QString partitaIva;
    // With a number: that entry alone, to look at.
    int anno = 0;
    int mese = 0;
    int numero = 0;
    bool nuoveNotifiche = false; // the user has notifications waiting
    Protocollo::PrimaVoce *automatica = nullptr; // it inserts this entry alone, and closes
};
