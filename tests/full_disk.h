#pragma once

#include <signal.h>
#include <sys/resource.h>

/// A disk that is full, for as long as this lives.
struct FullDisk {
  FullDisk() {
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit none{0, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &none);
  }
  ~FullDisk() {
    setrlimit(RLIMIT_FSIZE, &before);
    signal(SIGXFSZ, handler);
  }
  rlimit before;
  sighandler_t handler = signal(SIGXFSZ, SIG_IGN);
};
