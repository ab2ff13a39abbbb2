/*
 * Turns the text of a patch list into entries and finds the folders that their keys stand for. The
 * entry Ravi-PRG names the application, from which GetPaths derives the folders unless an
 * installation is given; without that entry the map stays empty.
 */
#include "update/patch/patch_list.h"

#include "core/workstation.h"
#include "platform/values/ansi.h"

namespace Aggiornamento {

namespace {

constexpr size_t vociMassime = 300;

QString cartellaDi(const QString &file)
{
    // A bare or empty name gives nothing, since absolutePath() would answer with the current
    // folder.
    return file.contains(u'/') ? QFileInfo(file).absolutePath() + u'/' : QString();
}

} // namespace

std::vector<VocePatch> GetKeys(const QByteArray &lista)
{
    static const QRegularExpression forma(u"^([^-=]+)-([^=]+)=(.+)$"_s);
    std::vector<VocePatch> voci;
    for (const QString &riga : daUtf8OAnsi(lista).split(u'\n')) {
        // An apostrophe starts a remark. "AlboExe-AGG=x.dll ' new" gives AlboExe, AGG and x.dll;
        // lines of another form are ignored.
        const auto parti = forma.match(riga.section(u'\'', 0, 0).trimmed());
        if (parti.hasMatch())
            voci.push_back({parti.captured(1).trimmed(), parti.captured(2).trimmed(), parti.captured(3).trimmed()});
    }
    if (voci.size() > vociMassime)
        throw Errore(u"Le voci sono più di %1."_s.arg(vociMassime));
    return voci;
}

QString valoreDi(const std::vector<VocePatch> &voci, QStringView chiave, QStringView operazione)
{
    QString valore;
    for (const VocePatch &voce : voci) {
        // No early exit: of several matching entries the last one counts.
        if (voce.e(chiave, operazione))
            valore = voce.valore;
    }
    return valore;
}

QMap<QString, QString> GetPaths(const std::vector<VocePatch> &voci, const std::optional<Installata> &installata)
{
    QMap<QString, QString> cartelle;
    for (const VocePatch &voce : voci) {
        if (!voce.e(u"Ravi", u"PRG"))
            continue;
        const QString database = installata ? installata->database : PostazioneLocale::databaseDi(voce.valore);
        cartelle[u"albodb"_s] = cartellaDi(database);
        cartelle[u"albostampe"_s] = database.contains(u'/') ? Cartelle::di(database).padre() + u"Stampe/"_s : QString();
        if (const QString programma =
                cartellaDi(installata ? installata->programma : PostazioneLocale::programmaDi(voce.valore));
            !programma.isEmpty()) {
            cartelle[u"alboexe"_s] = programma;
            // chopped(1) takes off the slash that cartellaDi has added.
            cartelle[u"alboexedb"_s] = cartellaDi(PostazioneLocale::databaseUsuale(programma.chopped(1)));
        }
        cartelle[u"mailfaxexe"_s] = cartellaDi(PostazioneLocale::programmaDi(u"VekMailFaxService"_s));
    }
    return cartelle;
}

} // namespace Aggiornamento
