// A person's year as two sets, dues and payments, which know no order. Random accounts are entered in up to eight
// orders each; what the program tells otherwise than the model is shown as a story.
//     build/benchmarks/soldi [accounts [kind [seed]]]
// Kinds: plain, open (typed on the due that is the next to be paid), meant (for a due), bank (some by its file), mixed
// (typed freely, on the next due, by the bank's file), older (the update comes in between), writeoff, refund, deleted
// (a wrong deed, taken back), before (payments before their dues), corrected (an amount), fee (charged in between),
// undone (the yearly run, and run again).
#include "fees/collections/statement/payments.h"
#include "fees/collections/statement/single_dues.h"
#include "fees/common/tying.h"
#include "fees/files/file_register.h"
#include "fees/files/orders/dues_export.h"
#include "fees/files/orders/mav_selection.h"
#include "fees/files/results/mav_recording.h"
#include "fees/files/results/mav_results.h"
#include "fees/generation/late_fees/late_fees.h"
#include "fees/generation/yearly/run.h"
#include "fees/reminders/defaulters_list.h"
#include "support/test_screen.h"
#include "ui/style.h"

#include <random>

using namespace Quote;

namespace {

struct Due
{
    int amount; // euro
    QDate day;
    int writtenOff = 0;
    bool fee = false; // for being late
};

struct Payment
{
    int amount;
    QDate day;
    int due = -1; // the one that it was meant for
    bool bank = false;
    bool onNext = false; // typed on the due that was the next to be paid
};

struct Account
{
    std::vector<Due> dues;
    std::vector<Payment> payments;
};

enum Deed {
    EnterDue,
    WriteOff,
    Pay,
    PayWrongly,
    DeleteIt,
    WriteOffWrongly,
    TakeItBack,
    Correct,
    ChargeLateFee,
    UndoRun,
    RunAgain,
    Update,
};
struct Step
{
    Deed deed;
    size_t which;
    bool operator==(const Step &) const = default;
};

struct Outcome
{
    int open;
    QDate covered;
};

bool isLate(const Due &due, const Outcome &outcome) // as far as it has been paid
{
    return outcome.open == 0 && outcome.covered > due.day;
}

// The rule: first what was meant for a due and came in time for it; then all that is left by its day, the dues by
// theirs. Nobody is late by it who isn't when the money that those dues have got goes by the days alone.
std::vector<Outcome> outcome(const Account &account)
{
    const auto asked = [&](size_t i) { return account.dues[i].amount - account.dues[i].writtenOff; };
    std::vector<Outcome> dues;
    for (size_t i = 0; i < account.dues.size(); ++i)
        dues.push_back({asked(i), {}});
    std::vector<Payment> payments = account.payments;
    std::ranges::stable_sort(payments, {}, &Payment::day);
    for (const Payment &refund : account.payments) { // it is taken off what had been paid last
        int amount = -refund.amount;
        for (Payment &payment : std::views::reverse(payments)) {
            if (amount <= 0 || payment.amount <= 0 || payment.day > refund.day)
                continue;
            const int part = std::min(amount, payment.amount);
            payment.amount -= part;
            amount -= part;
        }
    }
    const auto pay = [&](Payment &payment, Outcome &due) {
        const int part = std::min(payment.amount, due.open);
        if (part <= 0)
            return;
        payment.amount -= part;
        due.open -= part;
        due.covered = std::max(due.covered, payment.day);
    };
    const std::vector<Payment> all = payments;
    for (Payment &payment : payments) {
        if (payment.due >= 0 && payment.day <= account.dues[size_t(payment.due)].day)
            pay(payment, dues[size_t(payment.due)]);
    }
    for (Payment &payment : payments) {
        if (payment.due >= 0)
            pay(payment, dues[size_t(payment.due)]);
        const auto fits = [&](size_t i) { return payment.amount == asked(i) || payment.amount == dues[i].open; };
        size_t first = 0;
        while (first < dues.size() && (dues[first].open <= 0 || (asked(first) > payment.amount && !fits(first))))
            ++first;
        if (first < dues.size() && fits(first)) // just its amount, and not enough for an earlier one
            pay(payment, dues[first]);
        for (Outcome &due : dues)
            pay(payment, due);
    }

    std::vector<Outcome> byDay = dues;
    int needed = 0;
    for (const bool paid : {true, false}) {
        for (size_t i = 0; i < dues.size(); ++i) {
            if (paid != (dues[i].open == 0) || asked(i) == dues[i].open)
                continue;
            needed += asked(i) - dues[i].open;
            int came = 0;
            for (auto payment = all.begin(); came < needed; ++payment) {
                came += std::max(payment->amount, 0);
                byDay[i].covered = payment->day;
            }
        }
    }
    bool better = false, worse = false;
    for (size_t i = 0; i < dues.size(); ++i) {
        const bool late = isLate(account.dues[i], dues[i]), lateByDay = isLate(account.dues[i], byDay[i]);
        better |= late && !lateByDay;
        worse |= lateByDay && !late;
    }
    return better && !worse ? byDay : dues;
}

class Model
{
public:
    Model(const QString &word, unsigned seed) : m_word(word), m_dice(seed)
    {
        m_register.dialogo.impostaAdesso({today, {9, 0}});
        m_register.db.esegui(u"PRAGMA synchronous = OFF"_s);
    }

    void live(int accounts);
    int compare();

private:
    struct Life
    {
        Account account;
        std::vector<Step> steps;
        int member;
    };

    size_t dice(size_t sides) { return m_dice() % sides; }
    Account draw();
    std::vector<Step> deeds(const Account &account);
    bool possible(const Account &account, const std::vector<Step> &steps) const;
    void enter(Account account, const std::vector<Step> &steps);
    void payByBank(const Payment &payment, const Due &due, qint64 key);
    static QString story(const Life &life);

    const QDate today{2026, 7, 15};
    const QString m_word;
    std::mt19937 m_dice;
    RegistroFile m_register;
    std::vector<Life> m_lives;
    int m_files = 0;
};

Euro euro(int amount)
{
    return Euro::daCentesimi(amount * 100);
}

Account Model::draw()
{
    static const std::array days{QDate(2026, 3, 31), QDate(2026, 6, 30), QDate(2026, 9, 30)};
    std::vector<QDate> paid{{2026, 2, 20}, {2026, 3, 20}, {2026, 4, 20}, {2026, 5, 20}, {2026, 6, 20}, {2026, 7, 10}};
    std::ranges::shuffle(paid, m_dice);
    Account account;
    const int amount = dice(2) ? 100 : 60 + 10 * int(dice(5));
    const size_t dues = 1 + dice(3);
    const bool likeEachOther = m_word == u"undone" || m_word == u"older" || m_word == u"open" || m_word == u"mixed";
    for (size_t i = 0; i < dues; ++i)
        account.dues.push_back({dice(3) || likeEachOther ? amount : amount + 20, days.at(i)});
    if (m_word == u"writeoff")
        account.dues[dice(dues)].writtenOff = 10 * int(1 + dice(5));
    const size_t payments = 1 + dice(3);
    for (size_t i = 0; i < payments; ++i) {
        Payment payment{dice(3) ? account.dues[dice(dues)].amount : 20 * int(1 + dice(10)), paid[i]};
        if (m_word == u"meant" || m_word == u"bank")
            payment.due = int(dice(dues));
        payment.onNext = m_word == u"open" || (m_word == u"mixed" && dice(2));
        if ((m_word == u"bank" || (m_word == u"mixed" && !payment.onNext)) && dice(2)) {
            payment.bank = true;
            payment.due = int(dice(dues));
            payment.amount = account.dues[size_t(payment.due)].amount;
        }
        if (m_word == u"older")
            payment.amount = account.dues[0].amount;
        account.payments.push_back(payment);
    }
    if (m_word == u"refund")
        account.payments.push_back({-std::min(account.payments[0].amount, 10 * int(1 + dice(10))), today});
    return account;
}

std::vector<Step> Model::deeds(const Account &account)
{
    std::vector<Step> steps;
    for (size_t i = 0; i < account.dues.size(); ++i) {
        steps.push_back({EnterDue, i});
        if (account.dues[i].writtenOff > 0)
            steps.push_back({WriteOff, i});
    }
    for (size_t i = 0; i < account.payments.size(); ++i)
        steps.push_back({Pay, i});
    if (m_word == u"deleted") {
        const bool payment = dice(2);
        const size_t which = payment ? 0 : dice(account.dues.size());
        steps.push_back({payment ? PayWrongly : WriteOffWrongly, which});
        steps.push_back({payment ? DeleteIt : TakeItBack, which});
    }
    if (m_word == u"older")
        steps.push_back({Update, 0});
    if (m_word == u"corrected")
        steps.push_back({Correct, dice(account.payments.size())});
    if (m_word == u"fee")
        steps.push_back({ChargeLateFee, 0});
    if (m_word == u"undone") {
        std::erase_if(steps, [](const Step &step) { return step.deed == EnterDue && step.which > 0; });
        steps.push_back({UndoRun, 0});
        steps.push_back({RunAgain, 0});
    }
    return steps;
}

// Nothing is chosen, written off, corrected or deleted before it is there. Dues come first, but for "before", and where
// a run makes them.
bool Model::possible(const Account &account, const std::vector<Step> &steps) const
{
    const auto place = [&](Deed deed, size_t which) {
        return std::ranges::find(steps, Step{deed, which}) - steps.begin();
    };
    const auto inOrder = [&](Deed first, Deed second) {
        return std::ranges::all_of(steps, [&](const Step &step) {
            return step.deed != second || place(first, step.which) < place(second, step.which);
        });
    };
    if (m_word == u"undone")
        return place(EnterDue, 0) < place(UndoRun, 0) && place(UndoRun, 0) < place(RunAgain, 0);
    const auto dues = std::ssize(account.dues);
    return inOrder(EnterDue, WriteOff) && inOrder(EnterDue, WriteOffWrongly) && inOrder(WriteOffWrongly, TakeItBack)
           && inOrder(PayWrongly, DeleteIt) && inOrder(Pay, Correct)
           && (m_word == u"before" || std::ranges::all_of(steps, [&](const Step &step) {
                   return step.deed != EnterDue || place(EnterDue, step.which) < dues;
               }));
}

// One disposition as the bank reports it, recorded by the window's own functions.
void Model::payByBank(const Payment &payment, const Due &due, qint64 key)
{
    const auto record = [](std::initializer_list<std::pair<int, QByteArray>> fields) {
        QByteArray text(120, ' ');
        for (const auto &[place, value] : fields)
            text.replace(place - 1, value.size(), value);
        return text + "\r\n";
    };
    const auto day = [](QDate date) { return date.toString(u"ddMMyy"_s).toLatin1(); };
    const QByteArray file = record({{2, "IM"}, {14, day(today)}, {20, "B" + QByteArray::number(++m_files)}})
                            + record({{2, "14"},
                                      {11, day(payment.day)},
                                      {23, day(due.day)},
                                      {29, "07000"},
                                      {34, QByteArray::number(payment.amount * 100).rightJustified(13, '0')},
                                      {97, "41"}})
                            + record({{2, "30"}}) + record({{2, "51"}, {11, QByteArray::number(key)}}) + " 70\r\n";
    CreaStatiMav(m_register.sessione);
    const QString table = nuovaTabellaMav(m_register.dialogo.adesso());
    LeggiFileMav(m_register.sessione, m_register.file(u"esiti.txt"_s, file), table);
    AggiornaQuoteMav(m_register.sessione, table, MetodoMav(0), u"4"_s);
}

void Model::enter(Account account, const std::vector<Step> &steps)
{
    const Sessione &sessione = m_register.sessione;
    const int member = m_register.iscritto(u"N%1"_s.arg(m_lives.size()), u"X"_s);
    std::map<size_t, qint64> dues, payments;
    qint64 wrong = 0;
    const auto next = [&](Euro amount) {
        const auto due = std::ranges::find_if(dues, [&](const auto &one) {
            const Scadenza entered = leggiScadenza(m_register.db, one.second);
            return entered.importo > entered.abbuono + entered.pagato;
        });
        return due == dues.end() ? 0 : dovutaScelta(m_register.db, due->second, amount);
    };
    const auto pay = [&](int amount, const Payment &payment) {
        return registraVersamento(sessione,
                                  {.cdMatr = member,
                                   .anno = 2026,
                                   .dovuta = payment.onNext    ? next(euro(amount))
                                             : payment.due < 0 ? 0
                                                               : dues.at(size_t(payment.due)),
                                   .data = payment.day,
                                   .tipoPagamento = u"4"_s,
                                   .incassato = euro(amount)},
                                  false);
    };
    const auto writeOff = [&](size_t which, int amount) {
        Scadenza due = leggiScadenza(m_register.db, dues.at(which));
        due.abbuono = euro(amount);
        due.dataAbbuono = amount > 0 ? QDate(2026, 3, 1) : QDate();
        salvaScadenza(sessione, dues.at(which), due);
    };
    Emissione run{.parametri = {.ambito = {.anno = 2026, .nrAlbo = member}}, .tipoPagamento = u"4"_s};
    for (const Due &due : account.dues)
        run.scadenze << due.day;
    const auto charge = [&] {
        emetti(sessione, run,
               {{.cdMatr = member,
                 .anno = 2026,
                 .tipo = run.parametri.tipo,
                 .importo = euro(account.dues[0].amount * int(account.dues.size())),
                 .creazione = today,
                 .tipoPagamento = run.tipoPagamento}},
               false);
    };
    for (const auto &[deed, which] : steps) {
        switch (deed) {
        case EnterDue:
            if (m_word == u"undone") {
                charge();
                break;
            }
            salvaScadenza(sessione, 0,
                          {{.cdMatr = member,
                            .anno = 2026,
                            .rata = int(which) + 1,
                            .rate = int(account.dues.size()),
                            .importo = euro(account.dues[which].amount),
                            .scadenza = account.dues[which].day,
                            .tipoPagamento = u"4"_s},
                           {},
                           {}});
            dues[which] = m_register.db.valore(u"SELECT MAX(progressivo) FROM quote_dovute"_s).toLongLong();
            break;
        case WriteOff:
        case TakeItBack: writeOff(which, account.dues[which].writtenOff); break;
        case WriteOffWrongly: writeOff(which, account.dues[which].amount); break;
        case Pay: {
            const Payment &payment = account.payments[which];
            const bool wronglyTyped = std::ranges::count(steps, Step{Correct, which}) > 0;
            if (payment.bank)
                payByBank(payment, account.dues[size_t(payment.due)], dues.at(size_t(payment.due)));
            else
                payments[which] = pay(payment.amount * (wronglyTyped ? 10 : 1), payment);
            break;
        }
        case PayWrongly: wrong = pay(account.dues[0].amount, {0, {2026, 5, 5}}); break;
        case DeleteIt: eliminaVersamento(sessione, wrong); break;
        case Correct: {
            Versamento payment = leggiVersamento(m_register.db, payments.at(which));
            payment.incassato = euro(account.payments[which].amount);
            modificaVersamento(sessione, payments.at(which), payment, false);
            break;
        }
        case ChargeLateFee: // him alone: the others are not there
            m_register.db.esegui(u"UPDATE ragioniere SET cd_stato_attuale = IIF(cd_matr = ?, 'IS', 'CA')"_s, member);
            for (const Mora &fee : GeneraMore(sessione, {.regola = RegolaMora::ImportoFisso,
                                                        .anno = 2026,
                                                        .scadenza = account.dues[0].day,
                                                        .scadenzaMora = {2026, 9, 30},
                                                        .importo = euro(15),
                                                        .anchePagate = true,
                                                        .tipoPagamento = u"4"_s}))
                account.dues.push_back({int(fee.importo().centesimi() / 100), {2026, 9, 30}, 0, true});
            m_register.db.esegui(u"UPDATE ragioniere SET cd_stato_attuale = 'IS'"_s);
            break;
        case UndoRun: annullaEmissione(sessione, run.parametri); break;
        case RunAgain: charge(); break;
        case Update: // what the register's update step did to payments from before
            m_register.db.esegui(u"UPDATE quote_pagate SET dovuto_scelto = link_dovuto WHERE cd_matr = ?"_s, member);
            break;
        }
    }
    m_lives.push_back({account, steps, member});
}

void Model::live(int accounts)
{
    for (int i = 0; i < accounts; ++i) {
        const Account account = draw();
        std::vector<Step> steps = deeds(account);
        std::vector<std::vector<Step>> entered;
        for (int turn = 0; turn < 40 && entered.size() < 8; ++turn) {
            if (possible(account, steps) && std::ranges::count(entered, steps) == 0) {
                entered.push_back(steps);
                enter(account, steps);
            }
            std::ranges::shuffle(steps, m_dice);
        }
    }
}

QString Model::story(const Life &life)
{
    static const std::array names{
        "due",          "write-off of due", "pay",        "wrong payment", "delete it", "wrong write-off of due",
        "take it back", "correct payment",  "charge fee", "undo run",      "run again", "update"};
    QStringList told;
    for (const auto &[deed, which] : life.steps) {
        QString text = QString::fromLatin1(names.at(deed)) + u" %1"_s.arg(which + 1);
        if (deed == EnterDue)
            text += u": %1 by %2"_s.arg(life.account.dues[which].amount)
                        .arg(life.account.dues[which].day.toString(u"d/M"_s));
        if (deed == Pay) {
            const Payment &payment = life.account.payments[which];
            text += u": %1 on %2"_s.arg(payment.amount).arg(payment.day.toString(u"d/M"_s));
            if (payment.due >= 0)
                text += (payment.bank ? u" by the bank, for due %1"_s : u" for due %1"_s).arg(payment.due + 1);
        }
        if (deed == Pay && life.account.payments[which].onNext)
            text += u" on the next due"_s;
        told << text;
    }
    return told.join(u"; "_s);
}

// Returns how many lives the program tells otherwise than the model.
int Model::compare()
{
    Database &db = m_register.db;
    const Sessione &sessione = m_register.sessione;
    std::map<int, QString> dues, orders, fees, overdue;
    const auto told = [this](int open, QDate covered, QDate day) { // what had been paid in time stays where it was
        const bool sinceWhen = m_word != u"older" || covered > day;
        return u" %1 (%2)"_s.arg(open).arg(sinceWhen ? covered.toString(u"d/M"_s) : QString());
    };
    for (const Riga &row :
         db.righe(u"SELECT cd_matr, %1, data_pagamento, dt_scadenza FROM quote_dovute WHERE cd_tip_collegio = 'C' "
                  "ORDER BY cd_matr, fl_m, dt_scadenza"_s.arg(sqlResiduo)))
        dues[row.intero(0)] += told(int(row.lungo(1) / 100), row.data(2), row.data(3));
    clsExportQuote choice;
    choice.anno = 2026;
    choice.TipoPagamento = QString();
    choice.TipoPersonaProfessionisti = true;
    choice.NumeroRata = clsExportQuote::Suddivise;
    selezionaMav(sessione, choice);
    for (const Riga &row : db.righe(u"SELECT cd_matr, pr_rata, ImportoMav FROM tmpPreparazioneMav "
                                    "WHERE progressivo NOT IN (SELECT progressivo FROM quote_dovute WHERE fl_m) "
                                    "ORDER BY 1, 2"_s))
        orders[row.intero(0)] += u" %1: %2"_s.arg(row.testo(1)).arg(row.lungo(2) / 100);
    const Condizione defaulters = sqlMorosi(sessione, {{.dallAnno = 2026, .allAnno = 2026, .soloMorosi = true}});
    for (const Record &row : db.tutte(defaulters.testo, defaulters.valori)) {
        if (const Euro missing = row.euro(u"Scoperto"); missing > Euro())
            overdue[row.intero(u"cd_matr")] = QString::number(missing.centesimi() / 100);
    }
    for (const QDate day : {QDate(2026, 3, 31), QDate(2026, 6, 30)}) {
        const Transazione undone(db);
        for (const Mora &fee : GeneraMore(sessione, {.regola = RegolaMora::ImportoFisso,
                                                    .anno = 2026,
                                                    .scadenza = day,
                                                    .scadenzaMora = {2026, 9, 30},
                                                    .importo = euro(15),
                                                    .anchePagate = true,
                                                    .tipoPagamento = u"4"_s}))
            fees[fee.cdMatr] += u' ' + day.toString(u"d/M"_s);
    }

    std::map<QString, int> differences;
    int wrong = 0;
    for (const Life &life : m_lives) {
        QString duesMeant, ordersMeant, feesMeant;
        int late = 0;
        const std::vector<Outcome> outcomes = outcome(life.account);
        for (size_t i = 0; i < outcomes.size(); ++i) {
            const auto &[open, covered] = outcomes[i];
            const QDate day = life.account.dues[i].day;
            duesMeant += told(open, covered, day);
            if (open > 0 && !life.account.dues[i].fee)
                ordersMeant += u" %1: %2"_s.arg(i + 1).arg(open);
            if (day < today && (open > 0 || covered > day))
                feesMeant += u' ' + day.toString(u"d/M"_s);
            if (day < today)
                late += life.account.dues[i].amount - life.account.dues[i].writtenOff;
        }
        for (const Payment &payment : life.account.payments)
            late -= payment.amount;
        bool differs = false;
        const auto same = [&](const QString &what, const QString &found, const QString &meant) {
            if (found == meant)
                return;
            differs = true;
            if (++differences[what] <= 3)
                qInfo().noquote() << what + u":"_s + found + u", not"_s + meant + u"\n    "_s + story(life);
        };
        same(u"dues"_s, dues[life.member], duesMeant);
        same(u"late fees"_s, fees[life.member], feesMeant);
        same(u"orders"_s, orders[life.member], ordersMeant);
        same(u"overdue"_s, overdue[life.member], late > 0 ? QString::number(late) : QString());
        wrong += differs;
    }
    for (const auto &[what, count] : differences)
        qInfo().noquote() << what + u": %1 of %2 differ"_s.arg(count).arg(m_lives.size());
    qInfo().noquote() << u"%1: %2 entered, %3 wrong"_s.arg(m_word).arg(m_lives.size()).arg(wrong);
    return wrong;
}

} // namespace

int main(int argc, char **argv)
{
    const QTemporaryDir folder;
    qputenv("QT_QPA_PLATFORM", schermoDiProva(folder.path()).toLocal8Bit());
    QApplication app(argc, argv);
    impostaStile(app, Cartelle::di({}).dati);
    const QStringList words = QApplication::arguments();
    Model model(words.value(2, u"plain"_s), words.value(3, u"1"_s).toUInt());
    model.live(words.value(1, u"40"_s).toInt());
    return model.compare() > 0;
}
