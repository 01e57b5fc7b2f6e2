#pragma once

#include <sys/resource.h>

#include <csignal>

/// While it lives no file can grow beyond so many bytes, as on a disk that has no more room.
class FullDisk {
public:
    explicit FullDisk(rlim_t room) : mSignalled(std::signal(SIGXFSZ, SIG_IGN)) {
        getrlimit(RLIMIT_FSIZE, &mUsual);
        const rlimit little{room, mUsual.rlim_max};
        setrlimit(RLIMIT_FSIZE, &little);
    }
    ~FullDisk() {
        setrlimit(RLIMIT_FSIZE, &mUsual);
        std::signal(SIGXFSZ, mSignalled);
    }
    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;

private:
    rlimit mUsual{};
    void (*mSignalled)(int);
};
