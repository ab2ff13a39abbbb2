#pragma once

#include "core/session.h"
#include "ui/lists.h"

// What a person allows to be shown or printed, under one consent profile (clsPrivacy).
struct Consensi
{
    bool residenza = false;
    bool TelRes1 = false;
    bool TelRes2 = false;
    bool FaxRes1 = false;
    bool FaxRes2 = false;
    bool studio = false;
    bool TelStudio1 = false;
    bool TelStudio2 = false;
    bool TelStudio3 = false;
    bool FaxStudio1 = false;
    bool FaxStudio2 = false;
    bool FaxStudio3 = false;
    bool email = false;
    bool pec = false;
    bool codiceFiscale = false;
    bool foto = false;

    // Besides the profiles of tb_privacy; one of these plus ResidenzaObbligatoria always shows the residence.
    enum Profilo { SoloObbligatori = -1, TuttiIDati = -2, ConcessiOvunque = -3, ResidenzaObbligatoria = 1000000 };

    // Nothing only for ConcessiOvunque, when the person has given no consent at all.
    static std::optional<Consensi> leggi(const Sessione &sessione, int profilo, QStringView classe, int chiave);
    // The choices of a print or an unloading, with the profile as code.
    static std::vector<VoceLista> profili(const Sessione &sessione);
};

// Each consent with its column of the table privacy and the words for it.
struct VoceConsenso
{
    bool Consensi::*consenso;
    QString colonna;
    QString gruppo; // Residenza, Studio, Altro
    QString nome;
};
const std::vector<VoceConsenso> &vociConsenso();
