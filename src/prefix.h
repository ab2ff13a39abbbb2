// Precompiled and included before every source file: the language of the house. Nothing of our own stands here, and
// only classes that many files use: the compiler reads all of it for each of them.
#pragma once

// std::stable_sort of this library calls a function that the library itself calls deprecated.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"
#include <algorithm>
#pragma GCC diagnostic pop
#include <array>
#include <chrono>
#include <cmath>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <ranges>
#include <set>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include <QAbstractItemModel>
#include <QAbstractTableModel>
#include <QByteArray>
#include <QCoreApplication>
#include <QCryptographicHash>
#include <QDate>
#include <QDateTime>
#include <QDir>
#include <QElapsedTimer>
#include <QFile>
#include <QFileInfo>
#include <QHash>
#include <QList>
#include <QLocale>
#include <QMap>
#include <QMetaEnum>
#include <QObject>
#include <QPointer>
#include <QProcess>
#include <QRandomGenerator>
#include <QRegularExpression>
#include <QSaveFile>
#include <QScopeGuard>
#include <QSet>
#include <QSettings>
#include <QSortFilterProxyModel>
#include <QStandardPaths>
#include <QString>
#include <QStringList>
#include <QTemporaryDir>
#include <QTemporaryFile>
#include <QTextStream>
#include <QTimer>
#include <QUrl>
#include <QVariant>

#include <QAction>
#include <QClipboard>
#include <QColor>
#include <QCursor>
#include <QDesktopServices>
#include <QFont>
#include <QFontMetrics>
#include <QGuiApplication>
#include <QIcon>
#include <QImage>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPainter>
#include <QPalette>
#include <QPixmap>
#include <QRegularExpressionValidator>
#include <QShortcut>

#include <QApplication>
#include <QBoxLayout>
#include <QCheckBox>
#include <QComboBox>
#include <QDialog>
#include <QDialogButtonBox>
#include <QFileDialog>
#include <QFormLayout>
#include <QFrame>
#include <QGridLayout>
#include <QGroupBox>
#include <QHeaderView>
#include <QInputDialog>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QMainWindow>
#include <QMenu>
#include <QMenuBar>
#include <QMessageBox>
#include <QPlainTextEdit>
#include <QProgressBar>
#include <QProgressDialog>
#include <QPushButton>
#include <QRadioButton>
#include <QScrollArea>
#include <QScrollBar>
#include <QSpinBox>
#include <QSplitter>
#include <QStackedWidget>
#include <QStatusBar>
#include <QStyle>
#include <QStyledItemDelegate>
#include <QTabWidget>
#include <QTableView>
#include <QToolBar>
#include <QToolButton>
#include <QTreeWidget>
#include <QWidget>

using namespace Qt::StringLiterals;

// Never called: the templates that nearly every file uses are instantiated here once, instead of in each of them.
inline void modelliComuni(QVariantMap &mappa, QVariantList &valori, QStringList &testi, QList<int> &numeri,
                          QHash<QString, QString> &tabella, std::vector<QString> &parole, std::vector<int> &chiavi)
{
    // Only the types count here, so the repeated key does no harm. Each pair holds another kind of
    // value because the converting constructor of std::pair is a template with an instance of its
    // own for int, QString, QDate, bool and QVariant.
    mappa = {{u"a"_s, 1}, {u"a"_s, u"b"_s}, {u"a"_s, QDate()}, {u"a"_s, true}, {u"a"_s, QVariant()}};
    mappa.insert(u"a"_s, mappa.value(u"a"_s));
    mappa[u"a"_s] = mappa.contains(u"a"_s);
    // The overload that takes a whole map, a different function from the one for a key and a
    // value.
    mappa.insert(QVariantMap(mappa));
    // QString::arg with several texts is a template with one instance for each number and kind of
    // arguments, hence one call with two and one with three. The direct indexes would need three
    // entries if this ran; it is only compiled.
    valori = {1, u"%1%2"_s.arg(testi.value(0), testi.join(u' ')), u"%1%2%3"_s.arg(testi[0], testi[1], testi[2])};
    // Uses both forms of the operator: the single values are added as entries, while the list is
    // appended entry by entry and not as one QVariant that holds a list.
    valori << valori.value(0) << QVariant() << QVariantList(valori);
    testi = {u"a"_s};
    testi << testi.first() << QString() << QStringList(testi);
    // For an empty list value(0) gives 0, where first() would need an entry.
    numeri << numeri.value(0) << QList<int>{1};
    tabella.insert(u"a"_s, tabella.value(u"a"_s));
    parole = std::vector<QString>{u"a"_s};
    // A temporary, so this takes the overload of push_back that moves.
    parole.push_back(QString());
    chiavi = std::vector<int>{1};
    // front() gives a reference to a stored entry, so this takes the overload that copies, unlike
    // the one for the texts.
    chiavi.push_back(chiavi.front());
    // Built from a reference to a text, and below assigned from another optional: two separate
    // templates of std::optional. The fallback of value_or is a template parameter as well, here a
    // temporary QString.
    std::optional<QString> forse = testi.last();
    forse = std::optional<QString>(forse.value_or(QString()));
}
