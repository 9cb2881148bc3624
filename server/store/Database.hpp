#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/Fields.hpp"

namespace Gushmere::Server {

// Kinds of errors. The host can fix all of them except Other.
enum class DatabaseFault { Other, Full, Locked, Damaged, Disk, Unreachable, ReadOnly };

// An error with a readable message for the host. The message contains the database's name but never stored data, so it
// can be logged.
class DatabaseError : public std::runtime_error {
public:
    explicit DatabaseError(const std::string& text, DatabaseFault fault = DatabaseFault::Other)
        : std::runtime_error(text), Fault(fault) {}
    DatabaseFault Fault;
};

// Thrown for a text that can't be stored, because it contains a zero byte or isn't valid UTF-8.
class UnstorableText : public std::invalid_argument {
public:
    UnstorableText() : std::invalid_argument("the value isn't valid UTF-8") {}
};

// A connection to a database. A table is defined by a record with a field list: its columns are the fields, and the
// first one is the key for Update.
//   struct Player { GUSHMERE_MEMBERS((int32_t, ID), (std::string, Name)) static constexpr auto Table = "players"; };
//   db.Find<Player>("WHERE Name = ?", name)
// Each "?" stands for a value, so values never become part of the SQL. Texts can't contain zero bytes: store binary
// data as Base64, and seeds, which may exceed 63 bits, as texts. Times are in ticks. Compare values only with columns,
// not with sums of columns, because SQLite would compare the sums as texts.
//
// Supports SQLite and PostgreSQL: "sqlite3:FILE", "postgresql://...". Each thread needs its own connection. Threads
// that write to the same file take turns in the order of their arrival.
class Database {
public:
    explicit Database(const std::string& address);
    Database(Database&&) noexcept;
    ~Database();

    template <class Row, class... Values>
    std::vector<Row> List(const std::string& rest, const Values&... values) {
        std::vector<Row> rows;
        Read(
            Select<Row>() + rest, {Value(values)...},
            [&](std::vector<std::string>& texts) { rows.push_back(ToRow<Row>(texts)); }, CountFields<Row>());
        return rows;
    }
    template <class Row, class... Values>
    std::optional<Row> Find(const std::string& rest, const Values&... values) {
        auto rows = List<Row>(rest + " LIMIT 1", values...);
        return rows.empty() ? std::nullopt : std::optional<Row>(std::move(rows.front()));
    }
    // Like Find, but also locks the row until the end of the transaction.
    template <class Row, class... Values>
    std::optional<Row> Lock(const std::string& where, const Values&... values) {
        auto rows = List<Row>(where + (isPostgres ? " FOR UPDATE" : ""), values...);
        return rows.empty() ? std::nullopt : std::optional<Row>(std::move(rows.front()));
    }
    // Finds and locks the first row that nobody else has locked.
    template <class Row, class... Values>
    std::optional<Row> LockFirstFree(const std::string& rest, const Values&... values) {
        auto rows = List<Row>(rest + " LIMIT 1" + (isPostgres ? " FOR UPDATE SKIP LOCKED" : ""), values...);
        return rows.empty() ? std::nullopt : std::optional<Row>(std::move(rows.front()));
    }
    // Inserts a row. Returns false and changes nothing if a row with the same key exists.
    template <class Row>
    bool Insert(const Row& row) {
        std::string names, marks;
        std::vector<Value> values;
        Row::Fields(row, [&](const char* name, const auto& field) {
            names += (names.empty() ? "" : ", ") + std::string(name);
            marks += marks.empty() ? "?" : ", ?";
            values.emplace_back(field);
        });
        return Change(std::string("INSERT INTO ") + Row::Table + " (" + names + ") VALUES (" + marks +
                          ") ON CONFLICT DO NOTHING",
                      values) > 0;
    }
    template <class Row>
    void Update(const Row& row) {
        std::string changes, key;
        std::vector<Value> values;
        Row::Fields(row, [&](const char* name, const auto& field) {
            if (key.empty()) {
                key = name;
                return;
            }
            changes += (changes.empty() ? "" : ", ") + std::string(name) + " = ?";
            values.emplace_back(field);
        });
        Row::Fields(row, [&](const char* name, const auto& field) {
            if (key == name) values.emplace_back(field);
        });
        Change(std::string("UPDATE ") + Row::Table + " SET " + changes + " WHERE " + key + " = ?", values);
    }
    // Executes a statement that returns no rows. Returns the number of rows that it has changed.
    template <class... Values>
    int64_t Do(const std::string& sql, const Values&... values) {
        return Change(sql, {Value(values)...});
    }
    // Returns a single number, for example from "SELECT COUNT(*) FROM ...".
    template <class... Values>
    int64_t Number(const std::string& sql, const Values&... values) {
        int64_t number = 0;
        Read(
            sql, {Value(values)...}, [&](std::vector<std::string>& texts) { number = ReadNumber(texts[0]); }, 1);
        return number;
    }

    // Creates the table, or adds missing columns to an existing one and fills them with the record's default values.
    // `rules` are additional constraints for a new table, such as "UNIQUE (Name)".
    template <class Row>
    void MakeTable(const std::string& rules = "") {
        std::vector<Column> columns;
        EachField<Row>([&]<class Field>(const char* name, const Field& value) {
            if constexpr (std::is_same_v<Field, std::string>) {
                columns.push_back({name, "TEXT NOT NULL DEFAULT '" + value + "'"});
            } else {
                columns.push_back({name, "BIGINT NOT NULL DEFAULT " + std::to_string(static_cast<int64_t>(value))});
            }
        });
        MakeTable(Row::Table, columns, rules);
    }

    // Creates an index to speed up frequent queries. With a condition such as "FreeSeats > 0", the index contains only
    // matching rows, and is used only for queries that contain the same condition, word for word.
    void MakeIndex(const std::string& table, const std::string& columns, const std::string& condition = "");

    enum class Access { Reads, Changes };  // what a transaction may do: see Transaction
    // Commits the current transaction, does the work while others may write, and then begins a new transaction.
    void RunBetweenTransactions(const std::function<void()>& work);
    bool IsPostgres() const { return isPostgres; }
    bool MayChange() const { return access == Access::Changes; }
    bool HasChanged() const { return hasChanged; }  // whether this transaction has changed a row

    void CheckpointLog();   // Moves recent changes to the main file. Call it regularly while no request is waiting.
    void CheckIntegrity();  // throws if the file is damaged; slow, since it reads the whole file
    bool IsThere() const;   // returns false if the database's file was removed

    // Writes a complete copy of the database to a file. Others can use the database in the meantime. Only for SQLite;
    // PostgreSQL has its own tool.
    void Backup(const std::string& file);

private:
    friend class Transaction;
    void Connect();
    void Begin(Access access);
    void Commit();
    void End() noexcept;

    static bool IsStorable(std::string_view text);
    // Converts a stored text to a number. Throws if it isn't a number, which can happen in a damaged database.
    static int64_t ReadNumber(const std::string& text);
    struct Value {
        explicit Value(const char* text) : Value(std::make_shared<const std::string>(text)) {}
        explicit Value(std::string_view text) : Value(std::make_shared<const std::string>(text)) {}
        // Keeps a reference instead of a copy, since a text may be a whole save. The text must exist until the
        // statement is finished.
        explicit Value(const std::string& text)
            : Value(std::shared_ptr<const std::string>(std::shared_ptr<void>(), &text)) {}
        explicit Value(std::shared_ptr<const std::string> text) : Text(std::move(text)) {
            if (!IsStorable(*Text)) throw UnstorableText();
        }
        template <class Plain>
        requires(std::is_arithmetic_v<Plain> || std::is_enum_v<Plain>) explicit Value(Plain number)
            : Number(static_cast<long long>(number)) {}
        std::shared_ptr<const std::string> Text;
        long long Number = 0;
    };
    // Called for each row; the function may move the values out.
    using Reader = std::function<void(std::vector<std::string>&)>;

    template <class Row, class Visitor>
    static void EachField(Visitor visitor) {
        const Row row{};
        Row::Fields(row, visitor);
    }
    template <class Row>
    static std::string Select() {
        std::string names;
        EachField<Row>([&](const char* name, const auto&) {
            names += (names.empty() ? "" : ", ") + std::string(Row::Table) + "." + name;
        });
        return "SELECT " + names + " FROM " + Row::Table + " ";
    }
    template <class Row>
    static size_t CountFields() {
        size_t count = 0;
        EachField<Row>([&](const char*, const auto&) { ++count; });
        return count;
    }
    template <class Row>
    static Row ToRow(std::vector<std::string>& texts) {
        Row row;
        size_t column = 0;
        Row::Fields(row, [&]<class Field>(const char*, Field& field) {
            std::string& text = texts[column++];
            if constexpr (std::is_same_v<Field, std::string>) {
                field = std::move(text);
            } else {
                field = static_cast<Field>(ReadNumber(text));
            }
        });
        return row;
    }

    struct Column {
        std::string Name, Type;
    };
    void MakeTable(const std::string& table, const std::vector<Column>& columns, const std::string& rules);

    void Read(const std::string& sql, const std::vector<Value>& values, const Reader& reader, size_t columns);
    int64_t Change(const std::string& sql, const std::vector<Value>& values);
    int64_t Run(const std::string& sql, const std::vector<Value>& values, const Reader& reader, size_t columns);
    void Execute(const char* sql);
    template <class Work>
    auto Explain(const char* what, Work work) const;

    struct Session;
    std::unique_ptr<Session> session;
    std::string name;  // the database's name for logs, without a password
    bool isPostgres;
    Access access = Access::Changes;
    bool hasChanged = false;
};

// A group of changes that take effect together or not at all. Destroying the object without a commit cancels the
// changes. If the connection to the database has failed, the next transaction reconnects.
class Transaction {
public:
    Transaction(Database& db, Database::Access access) : db(db) { db.Begin(access); }
    ~Transaction() { db.End(); }
    Transaction(const Transaction&) = delete;
    void Commit() { db.Commit(); }

private:
    Database& db;
};

}  // namespace Gushmere::Server
