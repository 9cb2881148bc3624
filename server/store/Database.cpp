#include "server/store/Database.hpp"

#include <soci/soci.h>

#include <algorithm>

#include "base/Utf8.hpp"

namespace Gushmere::Server {
namespace {

constexpr std::string_view SqliteAddress = "sqlite3:";
constexpr const char* Quietly =
    "SET client_min_messages = error";  // else it tells standard error what is there already

// Texts of the library's exceptions hold the values.
template <class Work>
auto WithoutSecrets(const char* what, Work work) {
    try {
        return work();
    } catch (const soci::soci_error& error) {
        throw DatabaseError(std::string(what) + " failed, category " + std::to_string(error.get_error_category()));
    }
}

std::string NameValues(const std::string& sql) {
    std::string named;
    int count = 0;
    for (const char letter : sql) {
        if (letter == '?') {
            named += ":v" + std::to_string(++count);
        } else {
            named += letter;
        }
    }
    return named;
}

}  // namespace

struct Database::Session {
    soci::session Sql;
};

Database::Database(const std::string& address)
    : session(std::make_unique<Session>()), isPostgres(!address.starts_with(SqliteAddress)) {
    WithoutSecrets("Opening the database", [&] {
        if (isPostgres) {
            session->Sql.open("postgresql", address);
            Execute(Quietly);
            return;
        }
        constexpr const char* BusySeconds = " timeout=20";
        session->Sql.open("sqlite3", "db=\"" + address.substr(SqliteAddress.size()) + "\"" + BusySeconds);
        Execute("PRAGMA journal_mode = WAL");
        Execute("PRAGMA synchronous = FULL");
    });
}

Database::Database(Database&&) noexcept = default;
Database::~Database() = default;

bool Database::IsStorable(std::string_view text) {
    const auto isPlain = [](char letter) { return letter > 0; };  // as in JSON and Base64, the long ones
    return std::ranges::all_of(text, isPlain) || (text.find('\0') == std::string_view::npos && Base::ReadUtf8(text));
}

void Database::Execute(const char* sql) {
    WithoutSecrets(sql, [&] { session->Sql.once << sql; });
}

void Database::Begin(Access wanted) {
    access = wanted;
    const bool reads = access == Access::Reads;
    // In SQLite, who reads first and then wants to write is refused: he has to say so at once.
    if (isPostgres) {
        Execute(reads ? "BEGIN ISOLATION LEVEL REPEATABLE READ READ ONLY" : "BEGIN");
    } else {
        Execute(reads ? "BEGIN" : "BEGIN IMMEDIATE");
    }
}

void Database::Commit() { Execute("COMMIT"); }

void Database::Rollback() {
    try {
        Execute("ROLLBACK");
    } catch (const DatabaseError&) {
        WithoutSecrets("Connecting anew", [&] { session->Sql.reconnect(); });
        if (isPostgres) Execute(Quietly);
    }
}

void Database::MakeIndex(const std::string& table, const std::string& columns) {
    std::string name = table + "_by_";
    std::ranges::copy_if(columns, std::back_inserter(name), [](char letter) { return letter != ',' && letter != ' '; });
    Change("CREATE INDEX IF NOT EXISTS " + name + " ON " + table + " (" + columns + ")", {});
}

void Database::Read(const std::string& sql, const std::vector<Value>& values, const Reader& reader, size_t columns) {
    Run(sql, values, reader, columns);
}

int64_t Database::Change(const std::string& sql, const std::vector<Value>& values) {
    if (access == Access::Reads) throw std::logic_error("a request that only reads wants to change something");
    return Run(sql, values, {}, 0);
}

int64_t Database::Run(const std::string& sql, const std::vector<Value>& values, const Reader& reader, size_t columns) {
    const std::string what = sql.substr(0, sql.find(" VALUES"));
    return WithoutSecrets(what.c_str(), [&]() -> int64_t {
        std::vector<std::string> texts(columns);
        soci::statement statement(session->Sql);
        for (std::string& text : texts) statement.exchange(soci::into(text));
        for (const Value& value : values) {
            if (value.Text) {
                statement.exchange(soci::use(*value.Text));
            } else {
                statement.exchange(soci::use(value.Number));
            }
        }
        statement.alloc();
        statement.prepare(NameValues(sql), soci::details::st_one_time_query);
        statement.define_and_bind();
        if (columns == 0) {
            statement.execute(true);
            return statement.get_affected_rows();
        }
        statement.execute(false);
        while (statement.fetch()) reader(texts);
        return 0;
    });
}

}  // namespace Gushmere::Server
