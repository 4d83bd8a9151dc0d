/*
 * Does the work on the remote catalogue over several frames: opening the kept one, checking for a
 * new one, taking it, and fetching bundles. Each public call makes a State that begin() files in
 * `tasks`; the input step of the loop, or Task::wait(), then calls step() until the status is no
 * longer None. Exceptions from next() become the failure of the task. An update ends with
 * addPack(), and downloads begun afterwards look for bundles in that new index. The shared
 * variables have no lock, so all this belongs on one thread, and setRemote() comes before the
 * first request.
 */
#include <algorithm>
#include <fstream>
#include <set>
#include <stdexcept>

#include "engine/catalogue.h"
#include "engine/catalogueStore.h"
#include "engine/http.h"
#include "engine/log.h"
#include "engine/loop.h"

namespace fs = std::filesystem;

// A piece of work made of requests: next() runs with each frame until it is over, but waits for the calls.
struct Catalogue::Task::State {
  // None means that it still runs. Once it is anything else, step() does nothing and the loop
  // drops the task.
  TaskStatus status = TaskStatus::None;
  std::string failure;
  std::vector<std::string> result;
  int64_t received = 0, total = 0;  // bytes
  // next() is held back until these are over. An empty list holds nothing back, which is how Check
  // and Update know their first run, where they send their requests.
  std::vector<HttpCall> calls;

  virtual ~State() = default;
  virtual void next() = 0;
  virtual void stop() {
    for (HttpCall& call : calls) call.cancel();
  }

  void succeed() { status = TaskStatus::Succeeded; }
  void fail(std::string why) {
    status = TaskStatus::Failed;
    failure = std::move(why);
    stop();
  }
  void step() {
    if (status != TaskStatus::None || !std::ranges::all_of(calls, &HttpCall::over)) return;
    try {
      next();
    } catch (const std::exception& problem) {
      fail(problem.what());
    }
  }
};

namespace {

using State = Catalogue::Task::State;

std::string remoteAddress;
std::function<std::string(const std::string&)> locate;
// Holds each task until it is over, also when the caller has thrown its Task away.
std::vector<std::shared_ptr<State>> tasks;

Path bundleFolder() {
  return dataFolder() / "bundles";
}

HttpRequest requestFor(const std::string& file) {
  if (remoteAddress.empty()) throw std::runtime_error("no address is known for the catalogue");
  // Joined as they are, so the address needs its closing slash: "packs/" gives
  // "packs/catalogue.sig".
  const std::string location = remoteAddress + file;
  HttpRequest request(locate ? locate(location) : location);
  request.redirects = true;
  return request;
}

// The answer of a request that must have gone well.
const HttpAnswer& checked(const HttpCall& call, const std::string& file) {
  const HttpAnswer& answer = call.result();
  if (!answer.error.empty()) throw std::runtime_error(file + " can't be downloaded: " + answer.error);
  if (!answer.ok()) throw std::runtime_error(str(file, " can't be downloaded: status ", answer.status));
  return answer;
}

// --- The catalogue itself ---

struct Initialise : State {
  void next() override {
    // Set first, since having no usable kept catalogue is no failure. remotePack() then stays
    // empty, and Check reports a change.
    succeed();
    if (remotePack() || !fs::exists(Catalogue::cacheFolder())) return;
    try {
      addPack(
          std::make_shared<OpenPack>(OpenPack{bundleFolder(), true, trustedIndex(Catalogue::cacheFolder())}));
    } catch (const std::exception& problem) {  // the next check brings a whole one
      Log::warning("the downloaded catalogue is refused: ", problem.what());
    }
  }
};

struct Check : State {
  void next() override {
    if (calls.empty()) return void(calls = {Http::send(requestFor("catalogue.sig"))});
    const std::string& newest = checked(calls[0], "the catalogue's signature").body;
    // The signature stands for the whole catalogue, so the text needn't be fetched to see a
    // change. A deleted file counts as one too.
    if (!remotePack() || readFile(Catalogue::cacheFolder() / "catalogue.sig") != newest)
      result = {remoteCatalogue};
    succeed();
  }
};

// Outlives the catalogue, which is fetched anew with each start.
Path newestFile() {
  return dataFolder() / "newest";
}

// A number that was damaged could refuse all that is to come.
std::string withHash(const std::string& number) {
  return number + " " + hashOf(number);
}

PackIndex newIndex(const std::string& text, const std::string& signature) {
  // The signature comes first: name and number mean nothing before it has been checked.
  PackIndex index = trustedIndex(text, signature);
  if (index.name != remoteCatalogue) throw std::runtime_error("it is the catalogue of something else");
  // An equal number passes, so the same catalogue can be taken again after an update that broke
  // off.
  if (index.number < newestNumber()) throw std::runtime_error("a newer one has been here before");
  return index;
}

void removeOldBundles(const PackIndex& index) {
  std::set<std::string> wanted;
  // The unfinished files of wanted bundles stay too, so that their downloads can go on.
  for (const auto& bundle : index.bundles) wanted.insert({bundle.file, bundle.file + ".part"});
  if (!fs::exists(bundleFolder())) return;
  for (const auto& entry : fs::directory_iterator(bundleFolder()))
    if (!wanted.contains(entry.path().filename())) fs::remove(entry.path());
}

struct Update : State {
  void next() override {
    if (calls.empty())
      return void(
          calls = {Http::send(requestFor("catalogue.sig")), Http::send(requestFor("catalogue.json"))});
    const std::string& signature = checked(calls[0], "the catalogue's signature").body;
    take(checked(calls[1], "the catalogue").body, signature);
    succeed();
  }

  void take(const std::string& text, const std::string& signature) {
    auto pack = std::make_shared<OpenPack>(OpenPack{bundleFolder(), true, {}});
    try {
      // Checked before anything is written, so a refused catalogue leaves the files and the open
      // pack as they were.
      pack->index = newIndex(text, signature);
    } catch (const std::exception& problem) {
      throw std::runtime_error(str("the new catalogue is refused: ", problem.what()));
    }
    writeFile(newestFile(), withHash(std::to_string(pack->index.number)));
    fs::create_directories(Catalogue::cacheFolder());
    // If it breaks off between these two files, text and signature don't match; the next start
    // refuses them and a check asks for an update.
    writeFile(Catalogue::cacheFolder() / "catalogue.json", text);
    writeFile(Catalogue::cacheFolder() / "catalogue.sig", signature);
    removeOldBundles(pack->index);
    for (const auto& [address, file] : pack->index.files) result.push_back(address);
    addPack(pack);
  }
};

// --- Bundles ---

bool present(const PackIndex::Bundle& bundle) {
  std::error_code missing;
  // Only sizes are compared, which is quick; the hash was checked before the bundle got its name.
  // For a missing file the size is the highest number there is, which fits no bundle.
  return fs::file_size(bundleFolder() / bundle.file, missing) == uintmax_t(bundle.size);
}

// A bundle on its way. It grows under another name, goes on there after a break, and gets its own name when
// its hash is right. Several tasks may wait for the same one.
class Delivery {
 public:
  const PackIndex::Bundle bundle;

  static std::shared_ptr<Delivery> of(const PackIndex::Bundle& bundle) {
    // Weak, so a delivery lives only as long as a task holds it. Two for the same bundle would
    // write into the same unfinished file.
    static std::map<std::string, std::weak_ptr<Delivery>> underWay;
    auto found = underWay[bundle.file].lock();
    if (!found) underWay[bundle.file] = found = std::make_shared<Delivery>(bundle);
    return found;
  }

  explicit Delivery(const PackIndex::Bundle& bundle) : bundle(bundle) {
    fs::create_directories(bundleFolder());
    ask();
  }
  // The request calls back into this object, so it has to end with it.
  ~Delivery() { call.cancel(); }

  int64_t received() const { return before + call.received(); }

  // False while it is on its way, also when it had to start again.
  bool finish() {
    // Stays true once the bundle is in place, for the other tasks that share the delivery.
    if (over || !call.over()) return over;
    // Closed before hashing and renaming; take() also goes by it to know the first piece of a new
    // attempt.
    file.close();
    const int status = call.result().status;
    // 416 says that nothing lies beyond the bytes already here. An unfinished file of 81920 bytes
    // for a bundle of that size asks for "bytes=81920-" and gets it.
    const bool useless = status == 416 || (call.result().ok() && hashOfFile(part) != bundle.hash);
    if (useless) fs::remove(part);
    // What an earlier attempt left may be the culprit, so it starts from nothing. The file is
    // gone, `before` becomes 0, and a second useless answer ends in an exception instead of
    // another round.
    if (useless && before > 0) return ask(), false;
    // Throws for a broken connection or an error status, with the unfinished file left for the
    // next attempt.
    checked(call, bundle.file);
    if (useless) throw std::runtime_error(bundle.file + " is refused: it is not what the catalogue says");
    fs::rename(part, bundleFolder() / bundle.file);
    return over = true;
  }

 private:
  void ask() {
    std::error_code missing;
    const auto size = fs::file_size(part, missing);
    before = missing ? 0 : int64_t(size);
    HttpRequest request = requestFor(bundle.file);
    // With 30000 bytes already here the header says "bytes=30000-", the rest from there on.
    if (before > 0) request.headers = {{"Range", str("bytes=", before, "-")}};
    request.limit = std::max<int64_t>(bundle.size, 1 << 20);  // a page that tells of an error may be longer
    request.receive = [this](const HttpAnswer& head, std::string_view piece) { take(head, piece); };
    call = Http::send(std::move(request));
  }

  void take(const HttpAnswer& head, std::string_view piece) {
    // The text of an error page must not get into the bundle.
    if (!head.ok()) return;
    if (!file.is_open()) {
      // 206 means that the server sends just the rest, which is appended. With another good status
      // it sends the whole file, so the old bytes are cut off and no longer counted.
      const bool goesOn = head.status == 206;
      if (!goesOn) before = 0;
      file.open(part, goesOn ? std::ios::binary | std::ios::app : std::ios::binary | std::ios::trunc);
    }
    if (!file.write(piece.data(), std::streamsize(piece.size())).flush())
      throw std::runtime_error("it can't be written to " + part.string());
  }

  const Path part = bundleFolder() / (bundle.file + ".part");
  HttpCall call;
  std::ofstream file;
  int64_t before = 0;  // bytes that an earlier attempt has left
  bool over = false;
};

// The bundles that are needed for these addresses and labels and aren't there yet.
std::vector<const PackIndex::Bundle*> missing(const OpenPack& pack, const std::vector<std::string>& keys) {
  // A set, because several files often share a bundle, and a key may be an address and a label at
  // once.
  std::set<size_t> needed;
  for (const std::string& key : keys) {
    if (auto file = pack.index.files.find(key); file != pack.index.files.end())
      needed.insert(file->second.bundle);
    if (auto label = pack.index.labels.find(key); label != pack.index.labels.end())
      needed.insert(label->second.begin(), label->second.end());
  }
  // These point into the pack, so the caller must hold it while using them.
  std::vector<const PackIndex::Bundle*> bundles;
  for (size_t i : needed)
    if (const auto& bundle = pack.index.bundles.at(i); !present(bundle)) bundles.push_back(&bundle);
  return bundles;
}

int64_t sizeOf(const std::vector<const PackIndex::Bundle*>& bundles) {
  int64_t size = 0;
  for (const auto* bundle : bundles) size += bundle->size;
  return size;
}

struct Download : State {
  static constexpr size_t atOnce = 6;  // a phone waits for each answer, and there are a hundred bundles
  const Pack pack = remotePack();      // keeps the bundles below
  std::vector<const PackIndex::Bundle*> left;
  std::vector<std::shared_ptr<Delivery>> underWay;

  explicit Download(const std::vector<std::string>& keys) {
    if (pack) left = missing(*pack, keys);
    total = sizeOf(left);
    // Also finds what only local packs have; such a key needs no download. An unknown one fails
    // the task before any request is sent.
    for (const std::string& key : keys)
      if (!Catalogue::exists(key) && Catalogue::list(key).empty()) fail("nothing is packed under " + key);
  }

  void next() override {
    // `calls` stays empty here, so this runs with each step; the deliveries hold their own
    // requests.
    takeFinished();
    for (; !left.empty() && underWay.size() < atOnce; left.pop_back())
      underWay.push_back(Delivery::of(*left.back()));
    if (underWay.empty()) return succeed();
    // Bundles not yet begun and the missing rest of those under way are taken off. Of 300 bytes
    // with 100 not begun and 50 of the other 200 received, 300 - 100 - 150 = 50 are here.
    int64_t now = total - sizeOf(left);
    for (const auto& one : underWay) now -= std::max<int64_t>(one->bundle.size - one->received(), 0);
    received = std::max(received, now);  // one that had to start again takes nothing back
  }
  // A delivery that no other task holds is cancelled with this; its unfinished file stays.
  void stop() override { underWay.clear(); }

 private:
  // What has arrived is kept, also when another one has failed.
  void takeFinished() {
    // Kept until all have had their turn: an exception out of erase_if would leave the list half
    // sorted out.
    std::exception_ptr problem;
    std::erase_if(underWay, [&](const auto& one) {
      try {
        return one->finish();
      } catch (...) {
        problem = std::current_exception();
        return true;
      }
    });
    if (problem) std::rethrow_exception(problem);
  }
};

Catalogue::Task begin(std::shared_ptr<State> task) {
  // Nothing runs yet; the first step comes with the input phase or with wait().
  tasks.push_back(task);
  return Catalogue::Task(task);
}

// After the requests of the frame.
const bool stepping = Loop::at(Phase::Input, [] {
  // Goes over a copy, since a step may begin another task, for instance from the onLocate hook,
  // and so change the list.
  for (const auto& task : std::vector(tasks)) task->step();
  std::erase_if(tasks, [](const auto& task) { return task->status != TaskStatus::None; });
});

}  // namespace

// Older versions have written it without its hash.
int64_t newestNumber() {
  const std::string kept = readFile(newestFile()).value_or("0"), number = kept.substr(0, kept.find(' '));
  // "17" with its right hash gives 17. When the two don't match, or there is no file, it is 0.
  return kept == number || kept == withHash(number) ? std::strtoll(number.c_str(), nullptr, 10) : 0;
}

void Catalogue::setRemote(const std::string& address) {
  remoteAddress = address;
}

void Catalogue::onLocate(std::function<std::string(const std::string&)> rewrite) {
  locate = std::move(rewrite);
}

Path Catalogue::cacheFolder() {
  return dataFolder() / "catalogue";
}

Catalogue::Task Catalogue::initialise() {
  return begin(std::make_shared<Initialise>());
}

Catalogue::Task Catalogue::checkForUpdates() {
  return begin(std::make_shared<Check>());
}

Catalogue::Task Catalogue::update() {
  return begin(std::make_shared<Update>());
}

int64_t Catalogue::downloadSize(const std::vector<std::string>& keys) {
  const Pack pack = remotePack();
  // A bundle that is partly here counts in full.
  return pack ? sizeOf(missing(*pack, keys)) : 0;
}

Catalogue::Task Catalogue::download(const std::vector<std::string>& keys) {
  return begin(std::make_shared<Download>(keys));
}

// --- What callers see of a task ---

TaskStatus Catalogue::Task::status() const {
  // A Task without a state counts as failed and so as over, which keeps wait() and cancel() from
  // touching the missing state.
  return state ? state->status : TaskStatus::Failed;
}

const std::string& Catalogue::Task::failure() const {
  static const std::string none;
  return state ? state->failure : none;
}

int64_t Catalogue::Task::received() const {
  // The last step succeeds without bringing `received` up to date, so the total stands in for it.
  if (!state || state->status == TaskStatus::Succeeded) return total();
  return state->received;
}

int64_t Catalogue::Task::total() const {
  return state ? state->total : 0;
}

float Catalogue::Task::progress() const {
  if (status() == TaskStatus::Succeeded) return 1;
  // Work without a known size, such as a check, stays at 0 until it succeeds.
  return total() > 0 ? float(double(received()) / double(total())) : 0;
}

const std::vector<std::string>& Catalogue::Task::result() const {
  static const std::vector<std::string> none;
  return state ? state->result : none;
}

void Catalogue::Task::wait() {
  while (!over()) {
    // Only this task is stepped here. It stays in `tasks` until the next input phase, where a step
    // on a finished one does nothing.
    state->step();
    if (!over()) Http::wait();
  }
}

void Catalogue::Task::cancel() {
  if (over()) return;
  // Ends as Failed like any other failure, which also stops its requests.
  state->fail("cancelled");
}
