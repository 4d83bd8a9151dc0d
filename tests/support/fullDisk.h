#pragma once

#include <sys/resource.h>

#include <csignal>

// While it exists no file takes a byte.
class FullDisk {
 public:
  FullDisk() {
    signal(SIGXFSZ, SIG_IGN);
    set(0);
  }
  ~FullDisk() { set(RLIM_INFINITY); }

 private:
  static void set(rlim_t most) {
    rlimit limit{};
    getrlimit(RLIMIT_FSIZE, &limit);
    limit.rlim_cur = most;
    setrlimit(RLIMIT_FSIZE, &limit);
  }
};
