// A small door to SQLite. Every value is bound, so that no text can change what a statement does; names of tables and
// columns that do not stand in the code go through Quoted.
//
//   Sqlite database(file);
//   database.Change("UPDATE state SET state_data = ? WHERE state_id = ?", {text, id});
//   database.Query("SELECT state_id FROM state", {}, [&](const Sqlite::Row& row) { ids.push_back(row.Text(0)); });
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace engine {

class Sqlite {
 public:
  using Value = std::variant<std::int64_t, std::string_view>;
  using Values = std::vector<Value>;

  struct Fault : std::runtime_error {
    Fault(int code, const std::string& what) : std::runtime_error(what), code(code) {}
    bool IsLocked() const;   // somebody else holds the file
    bool IsDamage() const;   // the file is no database, or no longer a whole one
    bool IsRefusal() const;  // the disk is full, or the folder may not be written
    int code;
  };

  class Row {
   public:
    explicit Row(sqlite3_stmt* statement) : statement_(statement) {}
    std::string Text(int column) const;  // empty for null
    std::int64_t Integer(int column) const;

   private:
    sqlite3_stmt* statement_;
  };

  enum class Access { Change, Read, Create };
  // The file must exist, except for Create; ":memory:" is one that never reaches the disk. Waits a second for a file
  // that is locked, here and in each statement.
  explicit Sqlite(const std::filesystem::path& file, Access access = Access::Change);

  void Query(const std::string& statement, const Values& values, const std::function<void(const Row&)>& each);
  int Change(const std::string& statement, const Values& values = {});  // how many rows
  bool IsInTransaction() const;                                         // a fault may have ended it

  // With a write-ahead log a change need not wait for the disk, and the file is whole all the same. False where the
  // file system has none, or when others have the file open.
  bool UseLog();
  bool LeaveLog();    // all is in the one file then
  void Checkpoint();  // carries the log into the file without making anybody wait

  // The whole file as it stands. While a database is open nobody may read its file in any other way: closing a file
  // gives up all locks that this process has on it, and other programs could get in.
  std::string Bytes() const;
  void CopyTo(Sqlite& other) const;  // in one step: all of it or nothing

  static std::string Quoted(std::string_view name);

 private:
  struct Close {
    void operator()(sqlite3* database) const;
  };
  [[noreturn]] void Fail(const std::string& statement) const;
  bool SetJournal(std::string_view mode);
  std::unique_ptr<sqlite3, Close> database_;
};

// All changes or none: undone unless committed.
class Transaction {
 public:
  explicit Transaction(Sqlite& database) : database_(database) { database.Change("BEGIN IMMEDIATE"); }
  ~Transaction();
  Transaction(const Transaction&) = delete;
  void Commit();

 private:
  Sqlite& database_;
  bool open_ = true;
};

}  // namespace engine
