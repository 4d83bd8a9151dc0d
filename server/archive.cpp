#include "archive.h"

#include <sqlite3.h>
#include <unistd.h>

#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <set>
#include <vector>

#include "archiveFile.h"
#include "engine/log.h"

namespace fs = std::filesystem;

using nlohmann::json;
using Row = ArchiveFile::Row;

struct Archive::Record : Row {  // as it stands in the file
  const Format* format = nullptr;
  void* part = nullptr;
  std::string unknown;  // members
  bool touched = false;

  std::string written() const { return format->write(part, unknown); }
};

namespace {

std::map<const void*, Archive::Format>& formats() {
  static std::map<const void*, Archive::Format> all;
  return all;
}

std::set<const void*>& partTypes() {
  static std::set<const void*> all;
  return all;
}

// Without the records inside, by their names in the file.
const std::map<std::string, const Archive::Format*>& parts() {
  static const auto all = [] {
    std::map<std::string, const Archive::Format*> named;
    for (const void* type : partTypes())
      if (const auto format = formats().find(type); format != formats().end())
        if (const std::string& name = format->second.name; !named.emplace(name, &format->second).second)
          throw std::logic_error("two parts are called " + name +
                                 " in the towns that are kept. The newer one " +
                                 "needs another name there: LASTS((" + name + ", OtherName), …)");
    return named;
  }();
  return all;
}

// Another one when a part or a member has been added, taken away or renamed, or has become another kind.
int layout() {
  static const int number = [] {
    std::string all;
    for (const auto& [name, example] : Archive::examples()) all += name + example;
    return int(std::hash<std::string>()(all) & 0x7FFFFFFF);
  }();
  return number;
}

// The names of what was there and isn't any more.
void compare(const json& before, const json& now, const std::string& name, std::set<std::string>& lost) {
  if (before == now) return;
  if (before.is_object() && now.is_object())
    for (const auto& [member, value] : before.items())
      compare(value, now.value(member, json()), name + "." + member, lost);
  else if (before.is_array() && now.is_array() && before.size() == now.size())
    for (size_t i = 0; i < before.size(); ++i) compare(before[i], now[i], name, lost);
  else
    lost.insert(name);
}

// What another version has left there and this one doesn't know, such as "UsedCodes.used".
void addUnknown(const Row& row, std::set<std::string>& names) {
  const auto known = parts().find(row.name);
  if (known == parts().end()) return void(names.insert(row.name));
  const Archive::Format& format = *known->second;
  const auto part = format.make();
  format.read(row.bytes, part.get());
  compare(json::from_cbor(row.bytes), json::from_cbor(format.write(part.get(), "")), row.name, names);
}

bool makesSense(const std::string& bytes) {
  try {
    return json::from_cbor(bytes).is_object();
  } catch (const json::exception&) {
    return false;
  }
}

}  // namespace

struct Archive::Inside {
  fs::path path;
  std::optional<ArchiveFile> file;
  std::map<std::pair<int, std::string>, Record> records;
  std::vector<Record*> touched;

  void start(bool anew) {
    if (!fs::exists(path) && fs::exists(next())) put();  // the last server ended in between
    if (fs::exists(path)) takeOver(anew);
    if (!file) file.emplace(path);
    file->begin(layout());
  }

  Record& recordOf(const Row& row) { return records.at({row.owner, row.name}); }

  std::vector<Row> changed() const {
    std::vector<Row> all;
    for (const Record* record : touched)
      if (std::string bytes = record->written(); bytes != record->bytes)
        all.push_back({record->owner, record->name, std::move(bytes)});
    return all;
  }
  void write(const std::vector<Row>& rows) {
    if (!file || !file->isStillThere()) goOnElsewhere();
    file->write(rows);
  }
  void forgetTouched() {
    for (Record* record : touched) record->touched = false;
    touched.clear();
  }

 private:
  // --- What the last server has left ---

  void takeOver(bool anew) {
    bool whole = false;
    try {
      file.emplace(path);
      whole = read() && file->isWhole();
    } catch (const ArchiveFile::Failure& problem) {
      const bool locked = problem.code == SQLITE_CANTOPEN && access(path.c_str(), R_OK) != 0;
      if (!locked && problem.code != SQLITE_NOTADB && problem.code != SQLITE_CORRUPT &&
          problem.code != SQLITE_ERROR)
        throw;
      return beginAnew(str("can't be read (", problem.what(), "), and the game begins anew"));
    }
    if (anew) return beginAnew("makes room for a new game");
    if (!whole) return renew("is damaged and goes on in a new file");
    if (file->version() != layout()) return renew(unknown() + "goes on in a new file");
    if (!file->mayBeWritten()) renew("goes on in a new file");
  }

  std::string unknown() const {
    std::set<std::string> names;
    for (const auto& [key, record] : records) addUnknown(record, names);
    std::string all;
    for (const std::string& name : names) all += (all.empty() ? "" : ", ") + name;
    return all.empty() ? "" : "holds what this server doesn't know (" + all + "), and ";
  }

  // False when a part makes no sense. Only that one begins anew.
  bool read() {
    bool all = true;
    for (const Row& row : file->rows()) {
      if (makesSense(row.bytes)) {
        records[{row.owner, row.name}] = {row};
        continue;
      }
      all = false;
      Log::warning(path.string(), ": ", row.name, " of player ", row.owner,
                   " makes no sense and begins anew");
    }
    return all;
  }

  void beginAnew(const std::string& why) {
    records.clear();
    keepAside(why);
  }
  void renew(const std::string& why) {
    writeAll();
    keepAside(why);
    put();
  }

  // Nobody loses a file: it is kept under the next free name.
  void keepAside(const std::string& why) {
    file.reset();
    const fs::path aside = freeName();
    fs::rename(path, aside);
    for (const char* rest : {"-wal", "-shm"})  // what a killed server had not moved to the file yet
      if (fs::exists(path.string() + rest)) fs::rename(path.string() + rest, aside.string() + rest);
    Log::warning(path.string(), " ", why, ". It is kept as ", aside.filename().string());
  }
  fs::path freeName() const {
    fs::path free;
    for (int number = 1; fs::exists(free = str(path.string(), ".old", number));) ++number;
    return free;
  }

  // --- New files: they are whole before they get their name ---

  fs::path next() const { return path.string() + ".new"; }
  void writeAll() const {
    std::vector<Row> all;
    for (const auto& [key, record] : records)
      if (!record.bytes.empty()) all.push_back(record);
    fs::create_directories(path.parent_path());
    fs::remove(next());
    const ArchiveFile fresh(next());
    fresh.begin(layout());
    fresh.write(all);
  }
  void put() const { fs::rename(next(), path); }

  // Somebody has deleted the file while the game runs. What lies there now, such as another server's, stays.
  void goOnElsewhere() {
    const std::string before = path;
    if (fs::exists(path)) path = freeName();
    file.reset();
    writeAll();
    put();
    file.emplace(path).begin(layout());
    Log::warning(before, " was deleted or replaced. The game goes on in ", path.filename().string());
  }
};

Archive::Archive(const fs::path& file, bool anew) try : inside(new Inside{file}) {
  inside->start(anew);
} catch (const ArchiveFile::Failure& problem) {
  const bool taken = problem.code == SQLITE_BUSY;
  throw std::runtime_error(str(file.string(), ": ", taken ? "another game is using it" : problem.what()));
}

Archive::~Archive() = default;

bool Archive::file(const void* type, Format format) {
  return formats().emplace(type, std::move(format)).second;
}

bool Archive::isPart(const void* type) {
  return partTypes().insert(type).second;
}

const std::map<std::string, std::string>& Archive::examples() {
  static const auto all = [] {
    std::map<std::string, std::string> written;
    for (const auto& [name, format] : parts()) {
      const auto part = format->make();
      format->fill(part.get());
      written[name] = format->write(part.get(), "");
    }
    return written;
  }();
  return all;
}

Archive::Record* Archive::open(int owner, const void* type, void* part) {
  const auto format = formats().find(type);
  if (format == formats().end()) return nullptr;
  const std::string& name = format->second.name;
  Record& record = inside->records.try_emplace({owner, name}, Record{{owner, name}}).first->second;
  record.part = part;
  record.format = &format->second;
  if (!record.bytes.empty()) record.unknown = record.format->read(record.bytes, part);
  return &record;
}

void Archive::touch(Record& record) {
  if (!std::exchange(record.touched, true)) inside->touched.push_back(&record);
}

void Archive::commit() {
  if (auto changed = inside->changed(); !changed.empty()) {
    inside->write(changed);
    for (Row& row : changed) inside->recordOf(row).bytes = std::move(row.bytes);
  }
  inside->forgetTouched();
}

void Archive::undo() {
  for (const Row& row : inside->changed()) {
    const Record& record = inside->recordOf(row);
    record.format->read(record.bytes, record.part);
  }
  inside->forgetTouched();
}
