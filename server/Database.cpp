/*
 * A query goes through prepare(), which compiles each SQL text once and keeps the statement, then
 * bind() for its values, then take(), which collects the rows and resets the statement for its
 * next use. If a step fails, fail() must come directly after it, because it reads the error from
 * the handle, where the next SQLite call would replace it.
 */
#include "Database.h"

#include <sqlite3.h>

#include <cstring>

bool Database::Fault::isDamaged() const { return code == SQLITE_NOTADB || code == SQLITE_CORRUPT; }

Database::Database(const std::string& path) {
    try {
        if (sqlite3_open(path.c_str(), &m_handle) != SQLITE_OK) fail();
        constexpr int kPatience = 300;  // milliseconds to wait while another program uses the file
        sqlite3_busy_timeout(m_handle, kPatience);
        run("PRAGMA journal_mode = WAL");
        run("PRAGMA synchronous = FULL");
        together([] {});  // throws if the file can't be written
    } catch (...) {
        // The destructor doesn't run when the constructor throws, and SQLite usually creates a
        // handle even if opening fails.
        close();
        throw;
    }
}

Database::~Database() { close(); }
void Database::close() {
    // The statements must go first: sqlite3_close() refuses to close a connection that still has
    // some.
    for (const auto& [sql, statement] : m_statements) sqlite3_finalize(statement);
    sqlite3_close(m_handle);
}

void Database::fail() {
    const int code = sqlite3_errcode(m_handle);
    std::string text = sqlite3_errmsg(m_handle);
    // The system's error tells why the file can't be read or written, for example "No space left on device".
    const int cause = code == SQLITE_IOERR || code == SQLITE_CANTOPEN ? sqlite3_system_errno(m_handle) : 0;
    if (cause != 0) text += std::string(": ") + std::strerror(cause);
    throw Fault(code, text);
}

sqlite3_stmt* Database::prepare(const char* sql) {
    sqlite3_stmt*& statement = m_statements[sql];
    // After a failure, the entry stays null, so the next call compiles the text again.
    if (!statement && sqlite3_prepare_v2(m_handle, sql, -1, &statement, nullptr) != SQLITE_OK) fail();
    return statement;
}

void Database::bind(sqlite3_stmt* statement, int place, int64_t value) {
    if (sqlite3_bind_int64(statement, place, value) != SQLITE_OK) fail();
}
void Database::bind(sqlite3_stmt* statement, int place, std::string_view value) {
    const auto size = static_cast<int>(value.size());
    // SQLite makes its own copy, because the binding outlasts the caller's text: a reset doesn't
    // clear it.
    if (sqlite3_bind_text(statement, place, value.data(), size, SQLITE_TRANSIENT) != SQLITE_OK) fail();
}

std::vector<Database::Row> Database::take(sqlite3_stmt* statement) {
    // Resets the statement on every way out, also if fail() throws. Otherwise it could keep its
    // read lock.
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> after(statement, sqlite3_reset);
    std::vector<Row> rows;
    int result = 0;
    while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
        Row& row = rows.emplace_back();
        for (int column = 0; column < sqlite3_column_count(statement); ++column) {
            const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
            // NULL becomes an empty text. The size is asked after the conversion to text, and it
            // preserves zero bytes inside the value.
            row.emplace_back(text ? text : "", static_cast<size_t>(sqlite3_column_bytes(statement, column)));
        }
    }
    if (result != SQLITE_DONE) fail();
    return rows;
}

void Database::check() {
    const std::string found = rows("PRAGMA integrity_check(1)").at(0)[0];
    if (found != "ok") throw Fault(SQLITE_CORRUPT, found);
}

void Database::copyTo(const std::string& path) { run("VACUUM INTO ?", path); }

void Database::undo() {
    // After some errors, such as a full disk, SQLite may already have rolled back by itself.
    if (!sqlite3_get_autocommit(m_handle)) sqlite3_exec(m_handle, "ROLLBACK", nullptr, nullptr, nullptr);
}
