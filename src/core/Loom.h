#pragma once

#include <functional>

#include "engine/class.h"

// The way onto the main thread: any thread hands over an action, the next frame runs it.
struct Loom {
  // In the order in which they came. With a delay, which only the main thread may ask for, in the first frame
  // that is so many seconds later.
  static void QueueOnMainThread(std::function<void()> action, float time = 0);
  // For scripts: the action gets the value.
  static void QueueOnMainThread(std::function<void(Value)> action, Value param);
  static void QueueOnMainThread(std::function<void(Value)> action, Value param, float time);
  static void members(Class&);
};

// For what a reply changes on the screen. `inNextFrame(instance)([…](Port& port) {…})` runs with the one
// window of the class, if it is still there by then.
template <class T>
auto inNextFrame(Ref<T>& instance) {
  return [&instance](auto action) {
    Loom::QueueOnMainThread([&instance, action] {
      if (instance) action(*instance);
    });
  };
}
