#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>

// The file in which the server keeps what lasts of its parts, each in a row of its own.
class Archive {
 public:
  // A file that is damaged, and one from another version of the server, are kept beside the new one; so is
  // the present one when the game is to begin anew. One that is deleted meanwhile is written anew.
  Archive(const std::filesystem::path& file, bool anew);
  ~Archive();

  // How a type is written and read. Without bytes it becomes what it is at first.
  struct Format {
    std::string name;  // in the file
    std::shared_ptr<void> (*make)();
    void (*fill)(void* part);  // puts something into each member
    // Members that only another version knows go on as they are: what reading gives is written again.
    std::string (*write)(const void* part, const std::string& unknown);
    std::string (*read)(const std::string& bytes, void* part);
  };
  static bool file(const void* type, Format format);
  static bool isPart(const void* type);  // says that this one is, and no record inside

  // How each part is written that has something in all its members.
  static const std::map<std::string, std::string>& examples();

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
