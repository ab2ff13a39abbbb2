#pragma once

#include "ui/fields.h"

// An amount in whole units, with thousands points; empty is 0. A half that is typed goes to the even neighbour.
class CampoIntero : public QLineEdit, public Campo
{
public:
    explicit CampoIntero(const QString &zero = {}); // how 0 is shown
    bool errato() const override { return !letto(); }
    QVariant valore() const override;
    void imposta(const QVariant &valore) override;
    QWidget *widget() override { return this; }

private:
    std::optional<int> letto() const;

    const QString m_zero;
};

// A rate from 00,00 to 99,99; its value is the fraction.
class CampoPercento : public QLineEdit, public Campo
{
public:
    CampoPercento();
    bool errato() const override;
    QVariant valore() const override;
    void imposta(const QVariant &valore) override;
    QWidget *widget() override { return this; }
};
