#include "engine/data/Sqlite.h"

#include <sqlite3.h>

#include "engine/device/Log.h"

namespace engine {

bool Sqlite::Fault::IsLocked() const {
  return code == SQLITE_BUSY || code == SQLITE_LOCKED;
}

bool Sqlite::Fault::IsDamage() const {
  return code == SQLITE_CORRUPT || code == SQLITE_NOTADB;
}

bool Sqlite::Fault::IsRefusal() const {
  constexpr int codes[] = {SQLITE_FULL, SQLITE_READONLY, SQLITE_CANTOPEN, SQLITE_IOERR, SQLITE_PERM};
  return std::ranges::find(codes, code) != std::end(codes);
}

std::string Sqlite::Row::Text(int column) const {
  const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement_, column));
  return text ? std::string(text, static_cast<std::size_t>(sqlite3_column_bytes(statement_, column))) : std::string();
}

std::int64_t Sqlite::Row::Integer(int column) const {
  return sqlite3_column_int64(statement_, column);
}

void Sqlite::Close::operator()(sqlite3* database) const {
  sqlite3_close_v2(database);
}

Sqlite::Sqlite(const std::filesystem::path& file, Access access) {
  constexpr int flags[] = {SQLITE_OPEN_READWRITE, SQLITE_OPEN_READONLY, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE};
  sqlite3* database = nullptr;
  const int code = sqlite3_open_v2(file.c_str(), &database, flags[static_cast<int>(access)], nullptr);
  database_.reset(database);
  if (code != SQLITE_OK) Fail(file.string());
  sqlite3_busy_timeout(database, 1000);
}

void Sqlite::Fail(const std::string& statement) const {
  throw Fault(sqlite3_errcode(database_.get()), fmt::format("{}: {}", sqlite3_errmsg(database_.get()), statement));
}

void Sqlite::Query(const std::string& statement, const Values& values, const std::function<void(const Row&)>& each) {
  sqlite3_stmt* prepared = nullptr;
  if (sqlite3_prepare_v2(database_.get(), statement.c_str(), -1, &prepared, nullptr) != SQLITE_OK) Fail(statement);
  const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> owner(prepared, sqlite3_finalize);
  for (int place = 1; const Value& value : values) {
    if (const auto* text = std::get_if<std::string_view>(&value)) {
      sqlite3_bind_text64(prepared, place++, text->data() ? text->data() : "", text->size(), SQLITE_STATIC,
                          SQLITE_UTF8);
    } else {
      sqlite3_bind_int64(prepared, place++, std::get<std::int64_t>(value));
    }
  }
  int step = SQLITE_ROW;
  while ((step = sqlite3_step(prepared)) == SQLITE_ROW) each(Row(prepared));
  if (step != SQLITE_DONE) Fail(statement);
}

int Sqlite::Change(const std::string& statement, const Values& values) {
  const int before = sqlite3_total_changes(database_.get());
  Query(statement, values, [](const Row&) {});
  return sqlite3_total_changes(database_.get()) - before;
}

bool Sqlite::IsInTransaction() const {
  return sqlite3_get_autocommit(database_.get()) == 0;
}

bool Sqlite::SetJournal(std::string_view mode) {
  std::string now;
  try {
    Query(fmt::format("PRAGMA journal_mode = {}", mode), {}, [&](const Row& row) { now = row.Text(0); });
  } catch (const Fault& fault) {
    if (!fault.IsLocked()) throw;
  }
  return now == mode;
}

bool Sqlite::UseLog() {
  const bool uses = SetJournal("wal");
  Change(uses ? "PRAGMA synchronous = NORMAL" : "PRAGMA synchronous = FULL");
  return uses;
}

bool Sqlite::LeaveLog() {
  return SetJournal("delete");
}

void Sqlite::Checkpoint() {
  sqlite3_wal_checkpoint_v2(database_.get(), nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
}

std::string Sqlite::Bytes() const {
  sqlite3_int64 size = 0;
  const std::unique_ptr<unsigned char, void (*)(void*)> bytes(sqlite3_serialize(database_.get(), "main", &size, 0),
                                                              sqlite3_free);
  if (!bytes) Fail("reading the whole file");
  return {reinterpret_cast<const char*>(bytes.get()), static_cast<std::size_t>(size)};
}

void Sqlite::CopyTo(Sqlite& other) const {
  sqlite3_backup* copy = sqlite3_backup_init(other.database_.get(), "main", database_.get(), "main");
  if (copy) sqlite3_backup_step(copy, -1);
  if (!copy || sqlite3_backup_finish(copy) != SQLITE_OK) other.Fail("copying the whole file");
}

std::string Sqlite::Quoted(std::string_view name) {
  std::string quoted = "\"";
  for (const char c : name) quoted.append(c == '"' ? 2 : 1, c);
  return quoted + '"';
}

void Transaction::Commit() {
  database_.Change("COMMIT");
  open_ = false;
}

Transaction::~Transaction() {
  if (!open_) return;
  try {
    database_.Change("ROLLBACK");
  } catch (const Sqlite::Fault& fault) {
    LogException(fault);  // the connection undoes it when it closes
  }
}

}  // namespace engine
