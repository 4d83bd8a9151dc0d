#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

using Path = std::filesystem::path;

// Where the player's own data lies: the folder in DATA, else below XDG_DATA_HOME. Made when it is missing.
Path dataFolder();
// False when another program has taken it already; else it belongs to this one until its end. Two would
// overwrite each other's files.
bool takeDataFolder();
bool diskIsFull();  // nothing can be written into it
// Where keys lie, apart from the data that they protect.
Path keyFolder();
// Where the player looks for his pictures.
Path pictureFolder();
// Where the running program lies.
Path programFolder();

std::optional<std::string> readFile(const Path& path);  // none when it can't be read
// The file is either the old or the new one, whatever happens. Only its owner may read it, unless said
// otherwise. Throws when it can't be written.
void writeFile(const Path& path, std::string_view bytes, int mode = 0600);
// Moves a file that makes no sense out of the way, so that nothing is lost, and says so in the log.
void keepAside(const Path& path, const std::string& why);
