#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>

#include "engine/value.h"

// A mistake in a script, with the script's name and line.
struct ScriptError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// It ran for too long.
struct EndlessScript : ScriptError {
  using ScriptError::ScriptError;
};

// It wanted more memory than there is.
struct StarvedScript : ScriptError {
  using ScriptError::ScriptError;
};

// A script gave something else than was needed.
struct WrongValue : std::invalid_argument {
  using std::invalid_argument::invalid_argument;
  WrongValue(std::string_view needed, const Value& given);  // "a number is needed, not "abc""
};

// Where a script's function begins, "main:12".
std::string placeOf(const Value::Function& function);
// Tells the log of a mistake in what has replaced a method, or a message's getter. It may be called for each
// tile of the ground, so equal ones are told once a frame.
void tellMistake(std::string_view method, std::string_view mistake);
// It ran without end, or without memory again and again, and does nothing any more.
bool hasEnded(const Value::Function& function);

// The time of one call into a script, without that of the calls inside of it. The clock is read only when a
// call takes long. Main thread only.
class ScriptTurn {
 public:
  explicit ScriptTurn(double patience = longest);
  ~ScriptTurn();
  ScriptTurn(const ScriptTurn&) = delete;
  static bool tooLong();  // the innermost
  // Seconds. Each further function from a place where one ran without end gets a tenth.
  inline static double longest = 3;
  static constexpr double shortest = 0.001;

 private:
  inline static ScriptTurn* running = nullptr;
  ScriptTurn* const outer = running;
  const double patience;  // seconds
  const double paused;    // when this one has begun; 0 when nobody counts
  double began = 0;       // when it was first looked at
};

// What the original of a replaced method has thrown. It passes the script as it is, on to the method's
// caller.
struct PassedOn : std::runtime_error {
  std::exception_ptr cause;
  PassedOn(const std::exception& problem, std::exception_ptr cause)
      : std::runtime_error(problem.what()), cause(std::move(cause)) {}
};

// The environment in which the game's scripts run: Lua, without files and processes. Main thread only.
//
// Scripts reach every class that has MEMBERS and every ENUM by name, `Tarn.UserData.TownName()`, and objects
// as they are, `self.nameText:setText("")`. Lists and maps are handed over as copies. Beside Lua's own they
// have
// - hotfix("nameEdit.changeName", function(self) ... end): gives a method another body; nil takes it out
// - original(...): in such a function, the method as it was; without arguments, with those of the call
// - hotfixes(): what can be replaced
// - alive(object): false once it has been destroyed
// - later(seconds, f), every(seconds, f), cancel(timer)
// - Log, Scene, Assets, copy(object, parent): as in the program
//
// An error is logged with the script's name and line, and the method that it was put into the place of. That
// method then goes on as if there were no script, unless original() has begun already, or the script has done
// what can't be taken back. Running for seconds is an error, too, and so is taking too much memory.
class Scripts {
 public:
  // Gives a module's text by its name; none when it has no such module.
  using Loader = std::function<std::optional<std::string>(const std::string& module)>;

  Scripts();
  ~Scripts();  // the methods get their own bodies back, and timers end

  // The loaders are asked in their order when a script requires a module for the first time.
  void addLoader(Loader loader);
  // Runs a text and answers what it returns. Errors name the chunk.
  Values run(const std::string& text, const std::string& chunk);
  // Whether a module has failed or a function has ended, which aren't run again in this environment.
  bool hasFailed() const;
  // Only reads it, and throws where that fails.
  void check(const std::string& text, const std::string& chunk);

  struct State;

 private:
  std::shared_ptr<State> state;
};
