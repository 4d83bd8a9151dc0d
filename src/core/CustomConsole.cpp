/*
 * Collects log entries and turns them into coloured lines for a panel to fetch. A new entry is
 * stored first and, if its type is chosen, made into a line at once. A change of type or search
 * text drops the waiting lines and builds them again from the stored entries. Writers of the log
 * and the panel may be on different threads, so entries, lines and filter share one mutex.
 * takeLines() empties the queue of lines, so its caller has to keep what it gets.
 */
#include "core/CustomConsole.h"

#include <ctime>
#include <deque>
#include <mutex>

#include "core/OrlDebug.h"
#include "core/TimeUtils.h"
#include "core/parse.h"
#include "engine/hotfix.h"

MEMBERS(CustomConsole, Component, instance, updateFindType, updateFindString, onFind, clear)

Ref<CustomConsole> CustomConsole::instance;

namespace {

// Limits the entries and the waiting lines alike; beyond it the oldest goes.
constexpr size_t most = 1000;

// The choices of the panel's list, after "all".
constexpr LogType choices[] = {LogType::Log, LogType::Warning, LogType::Exception, LogType::Error,
                               LogType::Assert};

struct LogItem {
  LogType type;
  std::string log, trace, timestr;
};

std::mutex lock;  // of everything below; entries come from every thread
std::deque<LogItem> LogList;
std::deque<std::string> templog;
std::string findString;
int findType = -1;

const char* label(LogType type) {
  switch (type) {
    case LogType::Error:
      return " [ ERROR ] ";
    case LogType::Assert:
      return " [ ASSERT ] ";
    case LogType::Warning:
      return " [ WARNING ] ";
    case LogType::Exception:
      return " [ EXCEPTION ] ";
    default:
      return " [LOG] ";
  }
}

// An exception is blue when it arrives and red when the list is made anew.
const char* colour(LogType type, bool arriving) {
  switch (type) {
    case LogType::Error:
      return "#FF5151";
    case LogType::Exception:
      return arriving ? "#51C2FF" : "#FF5151";
    case LogType::Warning:
      return "#FFAB52";
    case LogType::Assert:
      return "#FFA5FD";
    default:
      return arriving ? "#FFFFFF" : "#FFFF";
  }
}

// Both sides are lowered, so "error" finds the label " [ ERROR ] ".
bool holds(const std::string& text) {
  return lowered(text).find(lowered(findString)) != std::string::npos;
}

// The choice counts from 1: 2 is choices[1], the warnings. Anything outside 1 to 5, such as the -1
// at the start, lets all types through.
bool chosen(LogType type) {
  return findType < 1 || findType > int(std::size(choices)) || choices[findType - 1] == type;
}

std::string coloured(const char* colour, const std::string& text) {
  return str("<color=", colour, ">", text, "</color>");
}

// The caller must hold the lock, as this function doesn't take it.
void prepare(std::string line) {
  templog.push_back(std::move(line));
  if (templog.size() > most) templog.pop_front();
}

// An entry that doesn't match the search leaves an empty line.
std::string arrivingLine(const LogItem& item) {
  const bool matches = findString.empty() || holds(item.log) || holds(label(item.type)) ||
                       holds(item.timestr) || item.trace.find(findString) != std::string::npos;
  if (!matches) return "";
  const char* shade = colour(item.type, true);
  const std::string line = coloured(shade, item.timestr + label(item.type) + item.log);
  return item.trace.empty() ? line : line + "\n" + coloured(shade, item.trace);
}

// The head and the stack are searched separately: a hit in only one of them shows only that part.
std::string rebuiltLine(const LogItem& item) {
  const char* shade = colour(item.type, false);
  std::string line;
  if (findString.empty() || holds(item.log) || holds(label(item.type)) || holds(item.timestr))
    line = coloured(shade, item.timestr + label(item.type) + item.log);
  if (!item.trace.empty() && (findString.empty() || holds(item.trace)))
    line += "\n" + coloured(shade, item.trace) + "\n";
  return line;
}

std::string timeText() {
  const std::tm now = TimeUtils::TimeStampToDateTime(TimeUtils::DateTimeToTimeStamp());
  // A text such as 2024年12月31日 23:59:59 needs 26 bytes in UTF-8, three for each Chinese character,
  // and the closing zero.
  char text[64];
  std::strftime(text, sizeof text, "%Y年%-m月%-d日 %H:%M:%S", &now);
  return text;
}

}  // namespace

void CustomConsole::created() {
  instance = this;
  subscription = Log::subscribe(Log::On::WritingThread, &onReceiveLogMessage);
  OrlDebug::Log("on log awake ");
}

void CustomConsole::onReceiveLogMessage(const LogEntry& entry) {
  // Nothing below may write to the log while this is held: the entry would come back here on the
  // same thread and wait for itself.
  std::lock_guard hold(lock);
  // Only the newest stored entry is compared, and by text alone: A, A, B, A is kept as A, B, A.
  if (entry.type == LogType::Assert || (!LogList.empty() && LogList.back().log == entry.text)) return;
  const bool traced = entry.type == LogType::Error || entry.type == LogType::Exception;
  LogList.push_back({entry.type, entry.text, traced ? entry.stack : "", timeText()});
  if (LogList.size() > most) LogList.pop_front();
  // The entry is stored even if its type isn't chosen, so that a later choice can bring it up.
  if (chosen(entry.type)) prepare(arrivingLine(LogList.back()));
}

void CustomConsole::updateFindType(int type) {
  HOTFIX(this, type);
  {
    // The block ends before onFind() takes the same mutex, which one thread can't lock twice.
    std::lock_guard hold(lock);
    findType = type;
  }
  onFind();
}

void CustomConsole::updateFindString(std::string text) {
  HOTFIX(this, text);
  {
    std::lock_guard hold(lock);
    findString = std::move(text);
  }
  onFind();
}

void CustomConsole::onFind() {
  HOTFIX(this);
  std::lock_guard hold(lock);
  // Lines still waiting would appear twice, since the loop makes them again from the entries.
  templog.clear();
  for (const LogItem& item : LogList)
    if (chosen(item.type)) prepare(rebuiltLine(item));
}

void CustomConsole::clear() {
  HOTFIX(this);
  std::lock_guard hold(lock);
  // The type and the search text stay, so entries that come later are still filtered.
  LogList.clear();
  templog.clear();
}

std::vector<std::string> CustomConsole::takeLines() {
  // Copying and emptying happen under one lock; a line that arrives in between would otherwise be
  // lost.
  std::lock_guard hold(lock);
  std::vector<std::string> lines(templog.begin(), templog.end());
  templog.clear();
  return lines;
}
