#include "archiveFile.h"

#include <sqlite3.h>

#include <utility>

#include "engine/log.h"

namespace fs = std::filesystem;

namespace {

void check(sqlite3* database, int code) {
  if (code != SQLITE_OK) throw ArchiveFile::Failure(code, sqlite3_errmsg(database));
}

class Query {
 public:
  Query(sqlite3* database, const std::string& text) : database(database) {
    check(database, sqlite3_prepare_v2(database, text.c_str(), -1, &statement, nullptr));
  }
  Query(const Query&) = delete;
  ~Query() { sqlite3_finalize(statement); }

  Query& with(int place, int value) {
    check(database, sqlite3_bind_int(statement, place, value));
    return *this;
  }
  Query& with(int place, const std::string& text) {
    check(database, sqlite3_bind_text(statement, place, text.data(), int(text.size()), SQLITE_STATIC));
    return *this;
  }
  Query& withBytes(int place, const std::string& bytes) {
    check(database, sqlite3_bind_blob(statement, place, bytes.data(), int(bytes.size()), SQLITE_STATIC));
    return *this;
  }
  bool next() {  // whether there is a row
    const int code = sqlite3_step(statement);
    if (code != SQLITE_ROW && code != SQLITE_DONE) check(database, code);
    return code == SQLITE_ROW;
  }
  int number(int column) const { return sqlite3_column_int(statement, column); }
  std::string bytes(int column) const {
    const auto* first = static_cast<const char*>(sqlite3_column_blob(statement, column));
    return first ? std::string(first, size_t(sqlite3_column_bytes(statement, column))) : "";
  }

 private:
  sqlite3* database;
  sqlite3_stmt* statement = nullptr;
};

}  // namespace

ArchiveFile::ArchiveFile(fs::path path) : path(std::move(path)), database(nullptr, &sqlite3_close) {
  sqlite3* opened = nullptr;
  const int code = sqlite3_open(this->path.c_str(), &opened);
  database.reset(opened);
  check(opened, code);
  if (mayBeWritten()) run("pragma locking_mode = exclusive");  // another server's players would be lost
}

// What was written last lies beside the file, and goes into it. SQLite itself leaves it there when the file
// was moved, and the next one in that place would take it for its own.
ArchiveFile::~ArchiveFile() {
  sqlite3_wal_checkpoint_v2(database.get(), nullptr, SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr);
}

void ArchiveFile::run(const std::string& text) const {
  Query(database.get(), text).next();
}

bool ArchiveFile::mayBeWritten() const {
  return sqlite3_db_readonly(database.get(), "main") == 0;
}

bool ArchiveFile::isStillThere() const {
  int moved = 0;
  sqlite3_file_control(database.get(), "main", SQLITE_FCNTL_HAS_MOVED, &moved);
  return !moved;
}

int ArchiveFile::version() const {
  Query version(database.get(), "pragma user_version");
  return version.next() ? version.number(0) : 0;
}

std::vector<ArchiveFile::Row> ArchiveFile::rows() const {
  std::vector<Row> all;
  Query rows(database.get(), "select owner, name, bytes from parts not indexed");  // the index may be wrong
  while (rows.next()) all.push_back({rows.number(0), rows.bytes(1), rows.bytes(2)});
  return all;
}

bool ArchiveFile::isWhole() const try {
  Query check(database.get(), "pragma integrity_check");
  return check.next() && check.bytes(0) == "ok";
} catch (const Failure&) {
  return false;
}

void ArchiveFile::begin(int version) const {
  fs::permissions(path, fs::perms::owner_read | fs::perms::owner_write);
  run("pragma journal_mode = wal");
  run("pragma synchronous = normal");
  run("create table if not exists parts (owner integer, name text, bytes blob, primary key (owner, name))");
  run(str("pragma user_version = ", version));
}

void ArchiveFile::write(const std::vector<Row>& rows) const {
  run("begin");
  try {
    for (const Row& row : rows)
      Query(database.get(), "insert or replace into parts values (?, ?, ?)")
          .with(1, row.owner)
          .with(2, row.name)
          .withBytes(3, row.bytes)
          .next();
    run("commit");
  } catch (const Failure&) {
    if (!sqlite3_get_autocommit(database.get())) run("rollback");
    throw;
  }
}
