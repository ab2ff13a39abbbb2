#include "registers/qualifications/sectors/recognition.h"

#include "platform/values/format.h"

const QStringList &Riconoscimento::causali()
{
    static const QStringList causali{
        u"01 M - professionisti nati nell'UE - con laurea conseguita nell'UE (non italiana)"_s,
        u"02 M - professionisti nati in Italia - con laurea conseguita nell'UE (non italiana)"_s,
        u"03 O - professionista nati nell'UE - con laurea conseguita nell'UE (non italiana)"_s,
        u"04 O - professionista nati in Italia - con laurea conseguita nell'UE (non italiana)"_s,
        u"05 M - professionisti extracomunitari con laurea conseguita fuori dall'UE"_s,
        u"06 M - professionisti nati in Italia con laurea conseguita fuori dall'UE"_s,
        u"07 O - professionisti extracomunitari con laurea conseguita fuori dall'UE"_s,
        u"08 O - professionisti nati in Italia con laurea conseguita fuori dall'UE"_s,
        u"09 M - professionisti extracomunitari con laurea conseguita fuori dall'UE - riconosciuta in uno stato UE"_s,
        u"10 M - professionisti nati in Italia con laurea conseguita fuori dall'UE - riconosciuta in uno stato UE"_s,
        u"11 O - professionisti extracomunitari con laurea conseguita fuori dall'UE - riconosciuta in uno stato UE"_s,
        u"12 O - professionisti  nati in Italia con laurea conseguita fuori dall'UE - riconosciuta in uno stato UE"_s,
        u"13 M - professionista extracomunitario con laurea conseguita nell'UE"_s,
        u"14 O - professionista extracomunitario con laurea conseguita nell'UE"_s,
        u"15 M - professionisti extracomunitari in possesso di cittadinanza italiana con laurea conseguita fuori dall'UE"_s,
        u"16 O - professionisti extracomunitari in possesso di cittadinanza italiana con laurea conseguita fuori dall'UE"_s,
        u"17 M - professionisti nati fuori UE(cittadini italiani) con laurea conseguita nella UE"_s,
        u"18 M - professionisti nati fuori UE(cittadini italiani) con laurea conseguita fuori UE"_s,
        u"19 O - professionisti nati fuori UE(cittadini italiani) con laurea conseguita nella UE"_s,
        u"20 O - professionisti nati fuori UE(cittadini italiani) con laurea conseguita fuori UE"_s,
        u"21 M - professionisti nati fuori UE(cittadini UE) con laurea conseguita nella UE"_s,
        u"22 M - professionisti nati fuori UE(cittadini UE) con laurea conseguita fuori UE - riconosciuta in uno stato UE"_s,
        u"23 O - professionisti nati fuori UE(cittadini UE) con laurea conseguita nella UE"_s,
        u"24 O - professionisti nati fuori UE(cittadini UE) con laurea conseguita fuori UE - riconosciuta in uno stato UE"_s,
    };
    return causali;
}

std::optional<Riconoscimento> Riconoscimento::leggi(const QString &testo)
{
    const QString scritto = testo.trimmed();
    if (scritto.size() != 47)
        return {};
    return Riconoscimento{dataDaTesto(scritto.left(10)), scritto.mid(11, 2), scritto[14] == u'S', scritto[16] == u'S',
                          scritto[18] == u'S'};
}

QString Riconoscimento::testo() const
{
    const auto segno = [](bool si) { return si ? u"S"_s : u"N"_s; };
    return u"%1-%2-%3-%4-%5-RICONOSCIMENTO MINISTERIALE"_s.arg(testoData(data), causale, segno(abilitante),
                                                               segno(nonUE), segno(riconosciuta));
}
