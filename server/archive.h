#pragma once

#include <filesystem>
#include <memory>
#include <string>

// The file in which the server keeps what lasts of its parts, each in a row of its own.
class Archive {
 public:
  // A file that is damaged, and one from another version of the server, are kept beside the new one; so is
  // the present one when the game is to begin anew. One that is deleted meanwhile is written anew.
  Archive(const std::filesystem::path& file, bool anew);
  ~Archive();

  // How a type of part is written and read. Without bytes it becomes what it is at first.
  struct Format {
    std::string name, members;
    std::string (*write)(const void* part);
    void (*read)(const std::string& bytes, void* part);
  };
  static bool file(const void* type, Format format);

  struct Record;
  // Brings a new part to what is known of it. None for one that doesn't last.
  Record* open(int owner, const void* type, void* part);
  void touch(Record& record);  // it may be changed from now on

  // All that has been touched: writes what has changed, or takes it back.
  void commit();
  void undo();

 private:
  struct Inside;
  std::unique_ptr<Inside> inside;
};
