#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

// An SQLite database. It uses a write-ahead log, so that other programs can read the file at the same time. Its
// functions throw a Fault if they fail.
//
//   Database world(path);
//   world.run("INSERT INTO account VALUES (?, ?)", name, password);
//   for (const auto& row : world.rows("SELECT id, name FROM lord WHERE account = ?", name)) add(row.number(0), row[1]);
class Database {
public:
    struct Fault : std::runtime_error {
        Fault(int errorCode, const std::string& text) : runtime_error(text), code(errorCode) {}
        bool isDamaged() const;  // the file is damaged or is no database
        int code;
    };
    struct Row : std::vector<std::string> {
        int64_t number(size_t column) const { return std::stoll(at(column)); }
    };

    explicit Database(const std::string& path);
    ~Database();

    template <class... Values>
    std::vector<Row> rows(const char* sql, const Values&... values) {
        sqlite3_stmt* statement = prepare(sql);
        int place = 0;
        (..., bind(statement, ++place, values));
        return take(statement);
    }
    template <class... Values>
    void run(const char* sql, const Values&... values) {
        rows(sql, values...);
    }
    void check();                          // checks the whole file; throws a Fault if it is damaged
    void copyTo(const std::string& path);  // the file must not exist yet
    // Runs `work` in a transaction. If it throws, none of its changes are saved.
    template <class Work>
    void together(Work work) {
        run("BEGIN IMMEDIATE");
        try {
            work();
            run("COMMIT");
        } catch (...) {
            undo();
            throw;
        }
    }

private:
    sqlite3_stmt* prepare(const char* sql);
    void bind(sqlite3_stmt* statement, int place, int64_t value);
    void bind(sqlite3_stmt* statement, int place, std::string_view value);
    std::vector<Row> take(sqlite3_stmt* statement);
    void undo();
    void close();
    [[noreturn]] void fail();

    sqlite3* m_handle = nullptr;
    std::map<std::string_view, sqlite3_stmt*> m_statements;  // by their SQL text, which must be a string literal
};
