#include "archive.h"

#include <sqlite3.h>
#include <unistd.h>

#include <map>
#include <nlohmann/json.hpp>
#include <set>
#include <stdexcept>
#include <vector>

#include "engine/log.h"

namespace fs = std::filesystem;

struct Archive::Record {
  int owner = 0;            // a player, or 0 for the server itself
  std::string name, bytes;  // as they stand in the file
  const Format* format = nullptr;
  void* part = nullptr;
  bool touched = false;
};

namespace {

std::map<const void*, Archive::Format>& formats() {
  static std::map<const void*, Archive::Format> all;
  return all;
}

// Another one when a member has been added, taken away or renamed.
int layout() {
  std::set<std::string> lines;
  for (const auto& [type, format] : formats()) lines.insert(format.name + "(" + format.members + ")");
  std::string all;
  for (const std::string& line : lines) all += line;
  return int(std::hash<std::string>()(all) & 0x7FFFFFFF);
}

bool makesSense(const std::string& bytes) {
  try {
    return nlohmann::json::from_cbor(bytes).is_object();
  } catch (const nlohmann::json::exception&) {
    return false;
  }
}

// --- SQLite ---

struct Failure : std::runtime_error {
  int code;
  Failure(int code, const std::string& why) : runtime_error(why), code(code & 0xFF) {}
};

void check(sqlite3* database, int code) {
  if (code != SQLITE_OK) throw Failure(code, sqlite3_errmsg(database));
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

// --- The file ---

struct Archive::Inside {
  const fs::path file;
  std::unique_ptr<sqlite3, decltype(&sqlite3_close)> database{nullptr, &sqlite3_close};
  std::map<std::pair<int, std::string>, Record> records, damaged;
  std::vector<Record*> touched;

  void run(const std::string& text) const { Query(database.get(), text).next(); }

  bool mayNotBeWritten() const { return sqlite3_db_readonly(database.get(), "main") == 1; }

  void open() {
    sqlite3* opened = nullptr;
    const int code = sqlite3_open(file.c_str(), &opened);
    database.reset(opened);
    check(opened, code);
    if (!mayNotBeWritten()) run("pragma locking_mode = exclusive");  // another server's players would be lost
  }

  void read() {
    Query checks(database.get(), "pragma quick_check");
    if (checks.next() && checks.bytes(0) != "ok") throw Failure(SQLITE_CORRUPT, checks.bytes(0));
    for (Query rows(database.get(), "select owner, name, bytes from parts"); rows.next();) {
      Record record{rows.number(0), rows.bytes(1), rows.bytes(2)};
      auto& place = makesSense(record.bytes) ? records : damaged;
      place[{record.owner, record.name}] = std::move(record);
    }
  }

  // Only these parts begin anew.
  void dropDamaged() {
    for (const auto& [key, record] : std::exchange(damaged, {})) {
      Log::warning(file.string(), ": ", record.name, " of player ", record.owner,
                   " makes no sense and begins anew");
      Query(database.get(), "delete from parts where owner = ? and name = ?")
          .with(1, record.owner)
          .with(2, record.name)
          .next();
    }
  }

  // Nobody loses a file: it is kept under the next free name.
  void keepAside(const std::string& why) {
    database = nullptr;
    fs::path aside;
    for (int number = 1; fs::exists(aside = str(file.string(), ".old", number));) ++number;
    fs::rename(file, aside);
    for (const char* rest : {"-wal", "-shm"})  // what a killed server had not moved to the file yet
      if (fs::exists(file.string() + rest)) fs::rename(file.string() + rest, aside.string() + rest);
    Log::warning(file.string(), " ", why, ". It is kept as ", aside.filename().string());
  }

  bool isOfThisVersion() const {
    Query version(database.get(), "pragma user_version");
    return version.next() && version.number(0) == layout();
  }

  void takeOver(const fs::path& copy, bool anew) {
    try {
      open();
      read();
    } catch (const Failure& problem) {
      const bool locked = problem.code == SQLITE_CANTOPEN && access(file.c_str(), R_OK) != 0;
      if (!locked && problem.code != SQLITE_NOTADB && problem.code != SQLITE_CORRUPT &&
          problem.code != SQLITE_ERROR)
        throw;
      records.clear();
      return keepAside(str("can't be read (", problem.what(), "), and the game begins anew"));
    }
    if (anew) {
      records.clear();
      return keepAside("makes room for a new game");
    }
    if (damaged.empty() && isOfThisVersion() && !mayNotBeWritten()) return;
    fs::remove(copy);
    Query(database.get(), "vacuum into ?").with(1, copy.string()).next();
    keepAside(damaged.empty() ? "goes on in a new file" : "is damaged and goes on in a new file");
    fs::rename(copy, file);
    open();
    dropDamaged();
  }

  // What has been written survives the end of the server at any moment.
  void begin() {
    if (!database) open();
    fs::permissions(file, fs::perms::owner_read | fs::perms::owner_write);
    run("pragma journal_mode = wal");
    run("pragma synchronous = normal");
    run("create table if not exists parts (owner integer, name text, bytes blob, primary key (owner, name))");
    run(str("pragma user_version = ", layout()));
  }

  using Changes = std::vector<std::pair<Record*, std::string>>;
  Changes changed() const {
    Changes all;
    for (Record* record : touched)
      if (std::string bytes = record->format->write(record->part); bytes != record->bytes)
        all.emplace_back(record, std::move(bytes));
    return all;
  }
  void write(const Changes& changes) const {
    run("begin");
    try {
      for (const auto& [record, bytes] : changes)
        Query(database.get(), "insert or replace into parts values (?, ?, ?)")
            .with(1, record->owner)
            .with(2, record->name)
            .withBytes(3, bytes)
            .next();
      run("commit");
    } catch (const Failure&) {
      if (!sqlite3_get_autocommit(database.get())) run("rollback");
      throw;
    }
  }
  void forgetTouched() {
    for (Record* record : touched) record->touched = false;
    touched.clear();
  }
};

Archive::Archive(const fs::path& file, bool anew) try : inside(new Inside{file}) {
  const fs::path copy = file.string() + ".new";
  if (!fs::exists(file) && fs::exists(copy)) fs::rename(copy, file);  // the last server ended in between
  if (fs::exists(file)) inside->takeOver(copy, anew);
  inside->begin();
} catch (const Failure& problem) {
  const bool taken = problem.code == SQLITE_BUSY;
  throw std::runtime_error(str(file.string(), ": ", taken ? "another game is using it" : problem.what()));
}

Archive::~Archive() = default;

bool Archive::file(const void* type, Format format) {
  return formats().emplace(type, std::move(format)).second;
}

Archive::Record* Archive::open(int owner, const void* type, void* part) {
  const auto format = formats().find(type);
  if (format == formats().end()) return nullptr;
  const std::string& name = format->second.name;
  Record& record = inside->records.try_emplace({owner, name}, Record{owner, name}).first->second;
  if (record.part) throw std::logic_error("two features call their part " + name);
  record.part = part;
  record.format = &format->second;
  if (!record.bytes.empty()) record.format->read(record.bytes, part);
  return &record;
}

void Archive::touch(Record& record) {
  if (!std::exchange(record.touched, true)) inside->touched.push_back(&record);
}

void Archive::commit() {
  if (auto changed = inside->changed(); !changed.empty()) {
    inside->write(changed);
    for (auto& [record, bytes] : changed) record->bytes = std::move(bytes);
  }
  inside->forgetTouched();
}

void Archive::undo() {
  for (const auto& [record, bytes] : inside->changed()) record->format->read(record->bytes, record->part);
  inside->forgetTouched();
}
