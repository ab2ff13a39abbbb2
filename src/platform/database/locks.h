#pragma once

class Blocchi;
class Database;

// Keeps a record for this workstation while somebody edits it; the others are refused at once with RecordInUso. One
// line where the editing starts, into a member of the window:
//
//   m_blocco.emplace(db, u"ragioniere"_s, cdMatr); // std::optional<BloccoRecord>
//
// The record is free again when the object goes or its program dies. Who holds it may lock it again further in.
class BloccoRecord
{
public:
    BloccoRecord(Database &db, const QString &tabella, const QVariant &chiave);
    BloccoRecord(const BloccoRecord &) = delete;
    ~BloccoRecord();

private:
    const std::shared_ptr<Blocchi> m_blocchi;
    const std::pair<QString, QString> m_nome;
};

// The same for a table whose numbers only one workstation may draw at a time; refuses with TabellaInUso.
class BloccoTabella
{
public:
    BloccoTabella(Database &db, const QString &tabella) : m_blocco(db, tabella, u""_s) { }

private:
    const BloccoRecord m_blocco;
};
