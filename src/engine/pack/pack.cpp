#include "engine/pack/pack.h"

#include <algorithm>
#include <iostream>
#include <map>
#include <nlohmann/json.hpp>
#include <set>

#include "engine/catalogue.h"
#include "engine/catalogueStore.h"
#include "engine/log.h"
#include "engine/pack/atlas.h"
#include "engine/pack/check.h"
#include "engine/pack/emoji.h"
#include "engine/packIndex.h"

namespace fs = std::filesystem;

namespace {

constexpr auto drawnParts = "Art/parts";  // what sprites are laid together from; not packed itself

auto& makers() {
  static std::map<std::string, PackedFiles (*)(const std::string&)> all;
  return all;
}

auto& checks() {
  static std::vector<std::vector<std::string> (*)()> all;
  return all;
}

std::string typeOf(const Path& file) {
  const std::string ending = file.extension();
  return ending.empty() ? "" : ending.substr(1);
}

// Files of one folder are downloaded together, and found by its label: "audio_se" for audio/se/.
PackedFile packed(const Path& address, std::string bytes) {
  std::string label = address.parent_path().string();
  std::replace(label.begin(), label.end(), '/', '_');
  return {address.string(), typeOf(address), label.empty() ? "content" : label, {label}, std::move(bytes)};
}

// Nobody would get past a table that can't be read.
void checkJson(const Path& file, const std::string& text) try {
  std::ignore = nlohmann::json::parse(text);
} catch (const std::exception& problem) {
  throw std::runtime_error(str(file.string(), ": ", problem.what()));
}

// Packs a folder of content/; what is wrong with its files is collected.
class Folder {
 public:
  Folder(Path root, const Path& parts, const PackCache& cache, std::vector<std::string>& problems)
      : root(std::move(root)), parts(parts), cache(cache), problems(problems) {}

  std::vector<PackedFile> pack(const Path& without = {}) {
    if (!fs::is_directory(root)) return {};
    std::vector<Path> all;
    for (auto entry = fs::recursive_directory_iterator(root); entry != fs::recursive_directory_iterator();
         ++entry)
      if (entry->is_directory() && (entry->path() == without || entry->path() == parts))
        entry.disable_recursion_pending();
      else if (entry->is_regular_file() && entry->path().stem() != "README" && !inAtlas(entry->path()) &&
               entry->path().extension() != ".py" && !entry->path().filename().string().starts_with('.'))
        all.push_back(entry->path());
    std::sort(all.begin(), all.end());
    for (const Path& file : all) try {
        add(file);
      } catch (const std::exception& problem) {
        problems.push_back(problem.what());
      }
    return std::move(files);
  }

 private:
  // Pictures beside an atlas of their folder's name go into that atlas.
  static bool inAtlas(const Path& file) {
    return file.extension() != ".spriteatlas" && fs::exists(file.parent_path().string() + ".spriteatlas");
  }

  void add(const Path& file) {
    const Path address = file.lexically_relative(root);
    if (file.extension() == ".spriteatlas") return addAtlas(file, address);
    std::string bytes = readFile(file).value_or("");
    if (file.extension() == ".json") checkJson(file, bytes);
    if (const auto maker = makers().find(file.extension()); maker != makers().end()) try {
        for (auto& [name, made] : maker->second(bytes))
          files.push_back(packed(address.parent_path() / name, std::move(made)));
        return;
      } catch (const std::exception& problem) {
        throw std::runtime_error(str(file.string(), ":", problem.what()));
      }
    if (file.extension() == ".font") {
      const std::string name = bytes.substr(0, bytes.find('\n'));
      bytes = cache.get("font " + name, [&] { return PackCache::Parts{systemFont(name)}; })[0];
    }
    if (file.extension() != ".svg") return void(files.push_back(packed(address, std::move(bytes))));
    const PictureMaker maker(cache, parts, file.parent_path());
    files.push_back(packed(Path(address).replace_extension(".png"), maker.png(bytes, {})));
  }

  void addAtlas(const Path& file, const Path& address) {
    PackedAtlas atlas = packAtlas(file, parts, cache);
    files.push_back(packed(address, std::move(atlas.text)));
    for (size_t i = 0; i < atlas.pages.size(); ++i) {
      PackedFile page = packed(address / str(i, ".png"), std::move(atlas.pages[i]));
      page.bundle = files.back().bundle;
      page.type = "page";
      page.labels = files.back().labels;
      files.push_back(std::move(page));
    }
  }

  Path root, parts;
  const PackCache& cache;
  std::vector<std::string>& problems;
  std::vector<PackedFile> files;
};

// What the result depends on: the files as they lie there, and the program, whose classes they name.
std::string stateOf(const Path& content, const Path& out) {
  std::string all = fs::absolute(out);
  auto add = [&](const Path& file) {
    all += str("\n", file.string(), " ", fs::file_size(file), " ",
               fs::last_write_time(file).time_since_epoch().count());
  };
  add(fs::canonical("/proc/self/exe"));
  std::set<Path> sorted;
  for (const auto& entry : fs::recursive_directory_iterator(content))
    if (entry.is_regular_file()) sorted.insert(entry.path());
  for (const Path& file : sorted) add(file);
  return hashOf(all);
}

// What was packed may have been deleted or damaged since.
bool isStillThere(const Path& folder, const std::string& publicKey) try {
  const auto text = readFile(folder / "catalogue.json"), signature = readFile(folder / "catalogue.sig");
  return isWhole({folder, false, PackIndex::read(text.value_or(""), signature.value_or(""), publicKey)});
} catch (const std::exception&) {
  return false;
}

}  // namespace

bool packsAs(const std::string& ending, PackedFiles (*make)(const std::string&)) {
  return makers().emplace(ending, make).second;
}

bool packChecks(std::vector<std::string> (*check)()) {
  checks().push_back(check);
  return true;
}

int pack(const Path& content, const Path& out, const Path& program) {
  const Path stamp = out / "packed";
  const std::string state = stateOf(content, out);
  const SigningKey key = SigningKey::kept();
  const bool isOurs = readFile(program / "content.key") == key.publicKey;  // else somebody else packed it
  if (isOurs && readFile(stamp) == state && isStillThere(out, key.publicKey) &&
      isStillThere(program / "Package", key.publicKey))
    return renewCatalogue(out, key), 0;

  const PackCache cache(fs::absolute(content).parent_path() / "build/drawn");
  const Path parts = content / drawnParts, package = content / "Package";
  std::vector<std::string> problems;
  auto beside = Folder(package, parts, cache, problems).pack();
  auto rest = Folder(content, parts, cache, problems).pack(package);
  if (problems.empty()) {  // else many templates would lack the same file
    Log::print(false);     // the problems say it all
    for (auto* files : {&beside, &rest})
      for (const std::string& problem : checkTemplates(*files)) problems.push_back(problem);
    for (const auto check : checks())
      for (const std::string& problem : check()) problems.push_back(problem);
    Log::print(true);
  }
  for (const std::string& problem : problems) std::cerr << problem << "\n";
  if (!problems.empty()) return 1;

  writeCatalogue(program / "Package", beside, key, "package");
  writeFile(program / "content.key", key.publicKey, 0644);
  writeCatalogue(out, rest, key);
  writeFile(stamp, state);
  return 0;
}
