#pragma once

#include "data/Bytes.h"
#include "data/Record.h"
#include "text/Text.h"

#include <memory>
#include <stdexcept>
#include <variant>

struct st_mysql;

// Where a database server is, and who we are to it.
struct DatabaseServer {
    std::string host;  // or the path of a socket on this machine
    int port = 3306;
    std::string user, password;
    // The fingerprint of the server's certificate, as `openssl x509 -noout -fingerprint -sha1` says
    // it: "67:89:EC:..." With one, nothing is said to any other server, nor unencrypted. Without
    // one, a server that wants the password itself, not just a proof, doesn't get it.
    std::string certificate;
    RECORD(DatabaseServer, host, port, user, password, certificate)

    [[nodiscard]] bool onThisMachine() const;
    [[nodiscard]] bool isOverheard() const { return certificate.empty() && !onThisMachine(); }
};

// What a server, or the way to it, has refused. The message names the statement and never an account.
class DatabaseError : public std::runtime_error {
public:
    DatabaseError(const std::string& message, unsigned code) : runtime_error(message), m_code(code) {}
    [[nodiscard]] bool tryAgain() const;  // somebody else was in the way; nothing was changed
    // The reason in a few words, for people, where it is something that they can mend; else empty.
    [[nodiscard]] std::string_view cause() const;

private:
    unsigned m_code;
};

using SqlValue = std::variant<std::int64_t, std::string, Bytes>;
using SqlValues = std::vector<SqlValue>;

class SqlRow {
public:
    explicit SqlRow(std::vector<std::string> columns) : m_columns(std::move(columns)) {}
    // What is null reads as nothing: "" or 0. Throws DatabaseError for a column that the server
    // has left out.
    [[nodiscard]] const std::string& text(std::size_t column) const;
    [[nodiscard]] std::size_t size() const { return m_columns.size(); }
    [[nodiscard]] int number(std::size_t column) const { return numberFrom<int>(text(column)).value_or(0); }

private:
    std::vector<std::string> m_columns;
};
using SqlRows = std::vector<SqlRow>;

// One conversation with a MariaDB or MySQL server, in one transaction: what it has changed holds
// once `commit` returns, and is taken back when the connection ends before. Each call throws
// DatabaseError.
//
//     SqlConnection sql(server, "levels_production");
//     sql.run("UPDATE `levels` SET `name` = ? WHERE `level_id` = ?", name, id);
//     sql.commit();
//
// A value never becomes a part of the statement: it can hold whatever somebody types.
class SqlConnection {
public:
    explicit SqlConnection(const DatabaseServer& server, const std::string& database = {});
    ~SqlConnection();
    SqlConnection(const SqlConnection&) = delete;
    SqlConnection& operator=(const SqlConnection&) = delete;

    template <class... Values>
    SqlRows run(const std::string& statement, Values&&... values) {
        return execute(statement, {SqlValue(std::forward<Values>(values))...});
    }
    // Asks a question that has an answer whatever the tables hold, and gives its first row.
    template <class... Values>
    SqlRow runForRow(const std::string& statement, Values&&... values) {
        return firstOf(run(statement, std::forward<Values>(values)...));
    }
    // `into` names table and columns: "`groups` (`group_id`, `group_name`)". Many rows travel together.
    void insert(const std::string& into, const std::vector<SqlValues>& rows);
    void commit();

private:
    SqlRows execute(const std::string& statement, const SqlValues& values);
    SqlRows executePlain(const std::string& statement);
    static SqlRow firstOf(SqlRows rows);
    [[noreturn]] void fail(const std::string& statement, unsigned code, const char* message) const;

    const DatabaseServer m_server;
    std::unique_ptr<st_mysql, void (*)(st_mysql*)> m_sql;
};
