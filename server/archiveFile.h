#pragma once

#include <filesystem>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

struct sqlite3;

// A file of an archive, which nobody else can use meanwhile.
class ArchiveFile {
 public:
  struct Row {
    int owner = 0;  // a player, or 0 for the server itself
    std::string name, bytes;
  };
  struct Failure : std::runtime_error {
    int code;  // SQLite's
    Failure(int code, const std::string& why) : runtime_error(why), code(code & 0xFF) {}
  };

  explicit ArchiveFile(std::filesystem::path path);
  ~ArchiveFile();

  bool mayBeWritten() const;
  bool isStillThere() const;  // somebody may have deleted or replaced it
  int version() const;
  std::vector<Row> rows() const;
  bool isWhole() const;  // rows can often be read from a damaged one, too

  // What is written from now on survives the end of the server at any moment.
  void begin(int version) const;
  void write(const std::vector<Row>& rows) const;

 private:
  void run(const std::string& text) const;

  const std::filesystem::path path;
  std::unique_ptr<sqlite3, int (*)(sqlite3*)> database;
};
