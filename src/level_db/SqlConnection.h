#pragma once

#include "data/Bytes.h"
#include "data/Record.h"
#include "text/Text.h"

#include <memory>
#include <stdexcept>
#include <variant>

struct st_mysql;

// The address of a database server, and our account there.
struct DatabaseServer {
    std::string host;  // the server's name, or the path of a socket on this machine
    int port = 3306;
    std::string user, password;
    // The fingerprint of the server's certificate, as `openssl x509 -noout -fingerprint -sha1` prints it:
    // "67:89:EC:..." With a fingerprint, we only connect to this server, and encrypted. Without one, the
    // password itself is never sent over a network, only a proof that we know it; some servers refuse that.
    std::string certificate;
    RECORD(DatabaseServer, host, port, user, password, certificate)

    [[nodiscard]] bool onThisMachine() const;
    [[nodiscard]] bool isOverheard() const { return certificate.empty() && !onThisMachine(); }
};

// An error of the server or of the connection. The message quotes the statement, but never an account.
class DatabaseError : public std::runtime_error {
public:
    DatabaseError(const std::string& message, unsigned code) : runtime_error(message), m_code(code) {}
    [[nodiscard]] bool tryAgain() const;  // another user's lock was in the way, and nothing was changed
    [[nodiscard]] bool isFull() const;    // the server's disk has no room
    // The reason in a few words, if people can mend it; otherwise empty.
    [[nodiscard]] std::string_view cause() const;

private:
    unsigned m_code;
};

using SqlValue = std::variant<std::int64_t, std::string, Bytes>;
using SqlValues = std::vector<SqlValue>;

class SqlRow {
public:
    explicit SqlRow(std::vector<std::string> columns) : m_columns(std::move(columns)) {}
    // NULL is read as "" or 0. Throws DatabaseError when the server has sent fewer columns.
    [[nodiscard]] const std::string& text(std::size_t column) const;
    [[nodiscard]] std::size_t size() const { return m_columns.size(); }
    [[nodiscard]] int number(std::size_t column) const { return numberFrom<int>(text(column)).value_or(0); }

private:
    std::vector<std::string> m_columns;
};
using SqlRows = std::vector<SqlRow>;

// A connection to a MariaDB or MySQL server, with one transaction: changes last once `commit` has
// returned. Without it they are undone when the connection ends. Failures throw DatabaseError.
//
//     SqlConnection sql(server, "levels_production");
//     sql.run("UPDATE `levels` SET `name` = ? WHERE `level_id` = ?", name, id);
//     sql.commit();
//
// Values never become a part of the statement, so they may hold any text that somebody types.
//
// A connection is for one task: the server closes it when it hears nothing for ten seconds.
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
    // Runs a query that always has an answer, and returns the first row.
    template <class... Values>
    SqlRow runForRow(const std::string& statement, Values&&... values) {
        return firstOf(run(statement, std::forward<Values>(values)...));
    }
    // `into` names the table and its columns: "`groups` (`group_id`, `group_name`)". Many rows are sent in
    // one statement.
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
