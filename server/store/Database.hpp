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

// What whoever keeps the database can do something about.
enum class DatabaseFault { Other, Full, Locked, Damaged, Disk, Unreachable, ReadOnly };

// In words for whoever keeps the server, with the database's name. Its text never holds what was stored: it may be
// logged.
class DatabaseError : public std::runtime_error {
public:
    explicit DatabaseError(const std::string& text, DatabaseFault fault = DatabaseFault::Other)
        : std::runtime_error(text), Fault(fault) {}
    DatabaseFault Fault;
};

// A text that can't be stored: it holds a zero byte or isn't UTF-8.
class UnstorableText : public std::invalid_argument {
public:
    UnstorableText() : std::invalid_argument("what should be a text isn't one") {}
};

// A table is a record with a field list: its columns are the fields, the first of them is what Update looks for.
//   struct Player { GUSHMERE_MEMBERS((int32_t, ID), (std::string, Name)) static constexpr auto Table = "players"; };
//   db.Find<Player>("WHERE Name = ?", name)
// Each "?" is a value: numbers and texts never become part of the SQL. Texts hold no zero bytes: store bytes as Base64,
// and seeds, which may exceed 63 bits, as texts. Times are ticks. Compare values with columns, not with sums of
// columns: SQLite would compare texts.
//
// SQLite and PostgreSQL by address: "sqlite3:FILE", "postgresql://...". One for each thread. Where a file is written by
// several of them, they take turns in the order in which they came.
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
    // Nobody else changes or locks the row until the transaction ends.
    template <class Row, class... Values>
    std::optional<Row> Lock(const std::string& where, const Values&... values) {
        auto rows = List<Row>(where + (isPostgres ? " FOR UPDATE" : ""), values...);
        return rows.empty() ? std::nullopt : std::optional<Row>(std::move(rows.front()));
    }
    // The first of them that nobody else has locked.
    template <class Row, class... Values>
    std::optional<Row> LockFree(const std::string& rest, const Values&... values) {
        auto rows = List<Row>(rest + " LIMIT 1" + (isPostgres ? " FOR UPDATE SKIP LOCKED" : ""), values...);
        return rows.empty() ? std::nullopt : std::optional<Row>(std::move(rows.front()));
    }
    // False, and nothing happens, where a row of that key is there.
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
    // Any other change. Answers how many rows it met.
    template <class... Values>
    int64_t Do(const std::string& sql, const Values&... values) {
        return Change(sql, {Value(values)...});
    }
    // One number: "SELECT COUNT(*) FROM ...".
    template <class... Values>
    int64_t Number(const std::string& sql, const Values&... values) {
        int64_t number = 0;
        Read(
            sql, {Value(values)...}, [&](std::vector<std::string>& texts) { number = ReadNumber(texts[0]); }, 1);
        return number;
    }

    // Makes the table, or adds the columns that an older one lacks: its rows get a new record's values there. `rules`
    // are keys beyond the first field, "UNIQUE (Name)"; an older table doesn't get them any more.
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

    // For what is often looked for. With a condition, "FreeSeats > 0", it holds those rows alone, and serves questions
    // that have the same words in their own condition.
    void MakeIndex(const std::string& table, const std::string& columns, const std::string& condition = "");

    enum class Access { Reads, Changes };  // a transaction is begun with: see Transaction
    // Commits what the transaction has changed so far, does the work while others may write, and begins another one.
    void StepOut(const std::function<void()>& work);
    bool IsPostgres() const { return isPostgres; }
    bool MayChange() const { return access == Access::Changes; }
    bool HasChanged() const { return hasChanged; }  // a row, in this transaction

    void Tidy();           // now and then, while nobody waits for it
    void ExpectSound();    // throws where a file is damaged. Reads all of it
    bool IsThere() const;  // false where somebody has taken the file away

    // Writes a whole copy to a file while others work with the database. SQLite alone: PostgreSQL has a tool for it.
    void Backup(const std::string& file);

private:
    friend class Transaction;
    void Connect();
    void Begin(Access access);
    void Commit();
    void End() noexcept;

    static bool IsStorable(std::string_view text);
    static int64_t ReadNumber(const std::string& text);  // throws where SQLite has kept another text in its place
    struct Value {
        explicit Value(const char* text) : Value(std::make_shared<const std::string>(text)) {}
        explicit Value(std::string_view text) : Value(std::make_shared<const std::string>(text)) {}
        explicit Value(const std::string& text)  // it may be a whole save, and lives until the statement is done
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
    using Reader = std::function<void(std::vector<std::string>&)>;  // may take them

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
    std::string name;  // without a password
    bool isPostgres;
    Access access = Access::Changes;
    bool hasChanged = false;
};

// Changes that are made together or not at all. Whatever isn't committed when the object ends is taken back. Others may
// write from then on, also where the database has failed: the next transaction connects anew if it must.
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
