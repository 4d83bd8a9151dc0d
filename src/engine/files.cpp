/*
 * Finds the folders for data, keys, pictures and the program, and reads and replaces whole files.
 * The variable DATA takes precedence over the desktop's usual places for all but the program's
 * folder. Folders for data and keys are made on demand, and writeFile() puts a finished file in
 * place by renaming it.
 */
#include "engine/files.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>
#include <system_error>
#include <utility>

#include "engine/log.h"

namespace fs = std::filesystem;

namespace {

constexpr auto programName = "town";

// The folder in that variable, else the usual one below the player's home.
Path userFolder(const char* variable, const char* usual) {
  // An empty variable counts as unset. Without HOME too, the path starts at the current folder.
  if (const char* set = std::getenv(variable); set && *set) return Path(set) / programName;
  const char* home = std::getenv("HOME");
  return Path(home ? home : ".") / usual / programName;
}

Path made(const Path& folder) {
  if (!fs::exists(folder)) {
    fs::create_directories(folder);
    // Only a new folder is closed to others; one that exists keeps its rights.
    fs::permissions(folder, fs::perms::owner_all);
  }
  return folder;
}

// Reads errno, so it must come straight after the call that failed.
[[noreturn]] void fail(const std::string& what, const Path& path) {
  throw std::system_error(errno, std::generic_category(), what + " " + path.string());
}

void writeAll(int file, std::string_view bytes, const Path& path) {
  // write() may take only a part of the bytes or be interrupted by a signal; both go round again
  // with what is left.
  while (!bytes.empty()) {
    const ssize_t written = write(file, bytes.data(), bytes.size());
    if (written < 0 && errno != EINTR) fail("can't write", path);
    if (written > 0) bytes.remove_prefix(size_t(written));
  }
  // The bytes must be on the disk before writeFile() renames, else a power cut could leave the new
  // name with missing content.
  if (fsync(file) != 0) fail("can't write", path);
}

}  // namespace

Path dataFolder() {
  const char* set = std::getenv("DATA");
  return made(set && *set ? Path(set) : userFolder("XDG_DATA_HOME", ".local/share"));
}

bool takeDataFolder() {
  static int lock = -1;  // never closed
  if (lock >= 0) return true;
  // The system frees the lock when the process ends, even by a crash, so a file left behind blocks
  // nobody. O_CLOEXEC keeps started programs from holding it on.
  lock = open((dataFolder() / "lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
  // Only a lock held elsewhere counts as taken; where locking doesn't work at all, the program may
  // still run.
  if (lock < 0 || flock(lock, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return true;
  close(std::exchange(lock, -1));
  return false;
}

bool diskIsFull() {
  const Path trial = dataFolder() / "trial";
  try {
    writeFile(trial, std::string(4096, ' '));
    fs::remove(trial);
    return false;
  } catch (const std::exception&) {
    return true;
  }
}

// The desktop names it in the player's language.
Path pictureFolder() {
  if (const char* set = std::getenv("DATA"); set && *set) return Path(set) / "DCIM";
  const char* home = std::getenv("HOME");
  const Path own = home ? home : ".";
  const std::string start = "XDG_PICTURES_DIR=\"$HOME/";
  const std::string names = readFile(own / ".config/user-dirs.dirs").value_or(start + "Pictures\"");
  const size_t told = names.find(start), name = told + start.size();
  // The entry "$HOME/Bilder" gives Bilder below the home folder; a file without the entry gives
  // the home folder itself.
  return told == names.npos ? own : own / names.substr(name, names.find('"', name) - name);
}

Path keyFolder() {
  const char* set = std::getenv("DATA");
  return made(set && *set ? Path(set) / "keys" : userFolder("XDG_CONFIG_HOME", ".config"));
}

Path programFolder() {
  return fs::read_symlink("/proc/self/exe").parent_path();
}

std::optional<std::string> readFile(const Path& path) {
  std::ifstream file(path, std::ios::binary | std::ios::ate);
  // A directory can be opened as a stream too, but its size means nothing.
  if (!file || fs::is_directory(path)) return std::nullopt;
  std::string bytes(size_t(file.tellg()), '\0');
  file.seekg(0);
  if (!file.read(bytes.data(), std::streamsize(bytes.size()))) return std::nullopt;
  return bytes;
}

void writeFile(const Path& path, std::string_view bytes, int mode) {
  // In the same folder, because rename() replaces a file in one step only within a file system. On
  // failure the part is removed and the old file stays.
  std::string part = path.string() + ".XXXXXX";
  const int file = mkstemp(part.data());
  if (file < 0) fail("can't write", path);
  try {
    writeAll(file, bytes, path);
    if (fchmod(file, mode_t(mode)) != 0 || rename(part.c_str(), path.c_str()) != 0) fail("can't write", path);
  } catch (...) {
    close(file);
    unlink(part.c_str());
    throw;
  }
  close(file);
}

void keepAside(const Path& path, const std::string& why) {
  Path aside = path;
  // The condition sets the name and tests it, so the loop stops at the first free number.
  for (int i = 1; fs::exists(aside = path.string() + ".broken" + std::to_string(i)); ++i) {
  }
  std::error_code failed;
  fs::rename(path, aside, failed);
  Log::error(path.string(), " can't be used (", why, "); it is kept as ", aside.filename().string());
}
