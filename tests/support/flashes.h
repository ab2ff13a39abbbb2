#pragma once

// Notes every control that is shown before it has a parent: for a moment it is a window of its own.
class Lampi : public QObject
{
public:
    Lampi() { qApp->installEventFilter(this); }

    QStringList visti;

protected:
    bool eventFilter(QObject *oggetto, QEvent *evento) override
    {
        const auto *controllo = qobject_cast<QWidget *>(oggetto);
        if (evento->type() == QEvent::Show && controllo && controllo->isWindow() && !controllo->inherits("QDialog")
            && !controllo->inherits("QMenu"))
            visti << QLatin1String(controllo->metaObject()->className()) + u' ' + controllo->objectName();
        return false;
    }
};
