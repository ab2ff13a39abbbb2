#pragma once

// Says what the program waits for while the user works in another one. Clicks and keys that reach this program
// meanwhile are thrown away: Qt would keep them and carry them out afterwards.
class AvvisoAttesa : public QDialog
{
public:
    explicit AvvisoAttesa(const QString &testo, QWidget *padre = QApplication::activeWindow());
    ~AvvisoAttesa() override;

    void reject() override { }
};
