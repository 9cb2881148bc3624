#include "server/store/Database.hpp"

#include <soci/soci.h>

#include <algorithm>
#include <array>
#include <cctype>
#include <chrono>
#include <condition_variable>
#include <filesystem>
#include <map>
#include <mutex>
#include <set>
#include <utility>

#include "base/ParseNumber.hpp"
#include "base/Utf8.hpp"

namespace Gushmere::Server {
namespace {

constexpr std::string_view SqliteAddress = "sqlite3:";
constexpr std::array<std::string_view, 2> PostgresAddresses{"postgresql://", "postgres://"};
constexpr std::chrono::seconds LongestWait{10};  // the longest time to wait for a lock on the database

// A message of a database library, and the kind of error that it stands for.
struct KnownFault {
    std::string_view Text;
    DatabaseFault Fault;
    const char* Meaning;
};
constexpr std::array KnownFaults{
    KnownFault{"is full", DatabaseFault::Full, "the disk is full"},
    KnownFault{"No space left", DatabaseFault::Full, "the disk is full"},
    KnownFault{"is locked", DatabaseFault::Locked, "another program has locked it"},
    KnownFault{"malformed", DatabaseFault::Damaged, "it is damaged: put a backup in its place"},
    KnownFault{"not a database", DatabaseFault::Damaged, "it is no database, or damaged: put a backup in its place"},
    KnownFault{"unsupported file format", DatabaseFault::Damaged, "it is damaged: put a backup in its place"},
    KnownFault{"disk I/O error", DatabaseFault::Disk, "the disk can't be read or written"},
    KnownFault{"unable to open", DatabaseFault::Unreachable, "there is no such file, or it may not be opened"},
    KnownFault{"readonly", DatabaseFault::ReadOnly, "it may be read, but not written"},
};

// Returns a database's address for the log, without the password and the options.
std::string NameOf(const std::string& address) {
    if (address.starts_with(SqliteAddress)) return address.substr(SqliteAddress.size());
    std::string name = address.substr(0, address.find('?'));
    const size_t user = name.find("://") + 3, colon = name.find(':', user), at = name.find('@', user);
    if (at != std::string::npos && colon < at) name.erase(colon, at - colon);
    return name;
}

// Adds an option to a database's address if it has none, because the library misinterprets addresses without options.
std::string WithOption(const std::string& address) {
    return address.find('?') == std::string::npos ? address + "?application_name=gushmere" : address;
}

std::string NamePlaceholders(const std::string& sql) {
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

// Lets writers take turns in the order of their arrival. With SQLite's own waiting, the order would be random.
class WriteQueue {
public:
    // The right to write to the file. It ends when this object is destroyed.
    class Turn {
    public:
        explicit Turn(std::shared_ptr<WriteQueue> queue) : queue(std::move(queue)) {}
        ~Turn() { queue->Leave(); }
        Turn(const Turn&) = delete;

    private:
        const std::shared_ptr<WriteQueue> queue;
    };

    static std::shared_ptr<WriteQueue> Of(const std::string& file) {
        static std::mutex mutex;
        static std::map<std::string, std::weak_ptr<WriteQueue>> all;
        const std::lock_guard lock(mutex);
        auto queue = all[file].lock();
        if (!queue) all[file] = queue = std::make_shared<WriteQueue>();
        return queue;
    }
    // Waits for the caller's turn. Returns null if others have been writing for too long.
    static std::unique_ptr<Turn> Enter(const std::shared_ptr<WriteQueue>& queue) {
        return queue->Wait() ? std::make_unique<Turn>(queue) : nullptr;
    }

private:
    bool Wait() {
        std::unique_lock lock(mutex);
        const uint64_t place = ++last;
        waiting.insert(place);
        const bool isFirst = changes.wait_for(lock, LongestWait, [&] { return !isTaken && place == *waiting.begin(); });
        waiting.erase(place);
        isTaken |= isFirst;
        changes.notify_all();
        return isFirst;
    }
    void Leave() {
        const std::lock_guard lock(mutex);
        isTaken = false;
        changes.notify_all();
    }

    std::mutex mutex;
    std::condition_variable changes;
    uint64_t last = 0;
    std::set<uint64_t> waiting;
    bool isTaken = false;
};

struct Database::Session {
    soci::session Sql;
    std::shared_ptr<WriteQueue> Queue;       // shared by all connections to a file
    std::unique_ptr<WriteQueue::Turn> Turn;  // held while a transaction writes to this database; otherwise null
    bool IsOpen = false;                     // whether a transaction is open
    bool IsLost = false;                     // whether the connection is lost
};

// Replaces the library's exceptions, because their messages contain the stored values.
template <class Work>
auto Database::Explain(const char* what, Work work) const {
    try {
        return work();
    } catch (const soci::soci_error& error) {
        const std::string message = error.get_error_message();
        for (const auto& [text, fault, meaning] : KnownFaults) {
            if (message.find(text) != std::string::npos) throw DatabaseError(name + ": " + meaning, fault);
        }
        if (error.get_error_category() == soci::soci_error::connection_error) {
            throw DatabaseError(name + ": the database doesn't answer", DatabaseFault::Unreachable);
        }
        // PostgreSQL's messages may be in any language, so the texts above don't recognise its full disk.
        if (isPostgres && error.get_error_category() == soci::soci_error::system_error) {
            throw DatabaseError(name + ": PostgreSQL can't write, perhaps because its disk is full: see its log",
                                DatabaseFault::Disk);
        }
        throw DatabaseError(name + ": " + what + " failed, category " + std::to_string(error.get_error_category()));
    }
}

Database::Database(const std::string& address)
    : session(std::make_unique<Session>()), name(NameOf(address)), isPostgres(!address.starts_with(SqliteAddress)) {
    const auto fits = [&](std::string_view start) { return address.starts_with(start); };
    if (isPostgres && std::ranges::none_of(PostgresAddresses, fits)) {
        throw DatabaseError("A database's address is sqlite3:FILE or postgresql://USER@HOST/NAME",
                            DatabaseFault::Unreachable);
    }
    try {
        if (isPostgres) {
            session->Sql.open("postgresql", WithOption(address));
        } else {
            const std::string wait = " timeout=" + std::to_string(LongestWait.count());
            Explain("opening", [&] { session->Sql.open("sqlite3", "db=\"" + name + "\"" + wait); });
        }
    } catch (const soci::soci_error& error) {  // can be logged, because the message doesn't contain any stored data
        std::string message = error.get_error_message();
        std::ranges::replace_if(
            message, [](unsigned char letter) { return letter < ' '; }, ' ');
        message.erase(message.find_last_not_of(' ') + 1);
        throw DatabaseError(name + " can't be opened. " + message, DatabaseFault::Unreachable);
    }
    if (!isPostgres) session->Queue = WriteQueue::Of(name);
    Connect();
}

// Reconnects if the connection was lost, and configures the database.
void Database::Connect() {
    if (session->IsLost) Explain("connecting anew", [&] { session->Sql.reconnect(); });
    if (isPostgres) {
        Execute("SET client_min_messages = error");  // suppresses messages about tables that already exist
        return;
    }
    Execute("PRAGMA journal_mode = WAL");
    Execute("PRAGMA synchronous = FULL");
    Execute(
        "PRAGMA wal_autocheckpoint = 20000");  // in pages of 4 KB; only a fallback in case nobody calls CheckpointLog
}

Database::Database(Database&&) noexcept = default;
Database::~Database() = default;

bool Database::IsStorable(std::string_view text) {
    // Checks for plain ASCII first, which is fast: long texts are usually JSON or Base64.
    const auto isPlain = [](char letter) { return letter > 0; };
    return std::ranges::all_of(text, isPlain) || (text.find('\0') == std::string_view::npos && Base::ReadUtf8(text));
}

int64_t Database::ReadNumber(const std::string& text) {
    if (const auto number = Base::ParseNumber<int64_t>(text)) return *number;
    throw DatabaseError("a row holds a text where a number belongs", DatabaseFault::Damaged);
}

void Database::Execute(const char* sql) {
    Explain(sql, [&] { session->Sql.once << sql; });
}

void Database::Begin(Access wanted) {
    if (session->IsLost) Connect();
    session->IsLost = false;
    access = wanted;
    hasChanged = false;
    const bool reads = access == Access::Reads;
    if (!isPostgres && !reads && !(session->Turn = WriteQueue::Enter(session->Queue))) {
        throw DatabaseError(name + ": another process has been writing for too long", DatabaseFault::Locked);
    }
    session->IsOpen = true;
    try {
        if (isPostgres) {
            Execute(reads ? "BEGIN ISOLATION LEVEL REPEATABLE READ READ ONLY" : "BEGIN");
        } else {  // IMMEDIATE is necessary, because SQLite can't upgrade a transaction from reading to writing
            Execute(reads ? "BEGIN" : "BEGIN IMMEDIATE");
        }
    } catch (...) {
        End();
        throw;
    }
}

void Database::Commit() {
    Execute("COMMIT");
    session->IsOpen = false;
    session->Turn.reset();
}

void Database::End() noexcept {
    if (std::exchange(session->IsOpen, false)) {
        try {
            session->Sql.once << "ROLLBACK";
        } catch (const std::exception& error) {
            // SQLite rolls back some transactions by itself, which isn't a problem. After any other failure, the
            // transaction may keep its locks until the connection is closed.
            session->IsLost = std::string_view(error.what()).find("no transaction is active") == std::string::npos;
            if (session->IsLost) session->Sql.close();
        }
    }
    session->Turn.reset();
}

void Database::RunBetweenTransactions(const std::function<void()>& work) {
    Commit();
    work();
    Begin(Access::Changes);
}

// Copies recent changes from the write-ahead log into the database file, while others continue to read and write.
void Database::CheckpointLog() try {
    if (!isPostgres) Execute("PRAGMA wal_checkpoint(PASSIVE)");
} catch (const DatabaseError&) {  // ignored if the disk is full: a later call will copy the changes
}

void Database::CheckIntegrity() {
    if (isPostgres) return;
    std::string result;
    Run(
        "PRAGMA quick_check(1)", {}, [&](std::vector<std::string>& row) { result = row.front(); }, 1);
    if (result != "ok") throw DatabaseError(name + " is damaged: put a backup in its place", DatabaseFault::Damaged);
}

bool Database::IsThere() const { return isPostgres || std::filesystem::exists(name); }

void Database::Backup(const std::string& file) try {
    Run("VACUUM INTO ?", {Value(file)}, {}, 0);
} catch (const DatabaseError& error) {
    if (error.Fault != DatabaseFault::Full) throw;
    throw DatabaseError(file + ": the disk is full", error.Fault);  // it may be another disk than the database's
}

void Database::MakeTable(const std::string& table, const std::vector<Column>& columns, const std::string& rules) {
    std::string all;
    for (const auto& [name, type] : columns) all += (all.empty() ? "" : ", ") + name + " " + type;
    Change("CREATE TABLE IF NOT EXISTS " + table + " (" + all + (rules.empty() ? "" : ", ") + rules + ")", {});
    std::set<std::string> present;
    Read(
        isPostgres ? "SELECT CAST(attname AS TEXT) FROM pg_attribute WHERE attrelid = to_regclass(?) AND attnum > 0 "
                     "AND NOT attisdropped"
                   : "SELECT LOWER(name) FROM pragma_table_info(?)",
        {Value(table)}, [&](std::vector<std::string>& row) { present.insert(row.front()); }, 1);
    for (const auto& [name, type] : columns) {
        std::string known = name;
        std::ranges::transform(known, known.begin(), [](unsigned char letter) { return std::tolower(letter); });
        if (!present.contains(known)) Change("ALTER TABLE " + table + " ADD COLUMN " + name + " " + type, {});
    }
}

void Database::MakeIndex(const std::string& table, const std::string& columns, const std::string& condition) {
    std::string name = table + "_by_";
    std::ranges::copy_if(columns, std::back_inserter(name), [](char letter) { return letter != ',' && letter != ' '; });
    Change("CREATE INDEX IF NOT EXISTS " + name + " ON " + table + " (" + columns + ")" +
               (condition.empty() ? "" : " WHERE " + condition),
           {});
}

void Database::Read(const std::string& sql, const std::vector<Value>& values, const Reader& reader, size_t columns) {
    Run(sql, values, reader, columns);
}

int64_t Database::Change(const std::string& sql, const std::vector<Value>& values) {
    if (access == Access::Reads) throw std::logic_error("a request that only reads wants to change something");
    const int64_t rows = Run(sql, values, {}, 0);
    hasChanged |= rows > 0;
    return rows;
}

int64_t Database::Run(const std::string& sql, const std::vector<Value>& values, const Reader& reader, size_t columns) {
    const std::string what = sql.substr(0, sql.find(" VALUES"));
    return Explain(what.c_str(), [&]() -> int64_t {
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
        statement.prepare(NamePlaceholders(sql), soci::details::st_one_time_query);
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
