#pragma once

// While a work looks at the events, the windows that are open beside its progress window take no input. Modality alone
// does not do: "Interrompi" hides that window, and a click queued behind it would land in the middle of the work.
class SoloAvanzamento : public QObject
{
public:
    explicit SoloAvanzamento(const QWidget *avanzamento);

private:
    bool eventFilter(QObject *destinatario, QEvent *evento) override;

    QWidgetList m_sorde;
};
