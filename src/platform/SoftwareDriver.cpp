#include "platform/SoftwareDriver.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <cerrno>
#include <ctime>

namespace {

constinit std::atomic<bool> isInUse = false; // Locks end on any thread, and before the program begins.

} // namespace

#ifdef __GLIBC__ // Known since the headers above.

#include <dlfcn.h>
#include <malloc.h>
#include <pthread.h>

/// The driver finds this one in place of the C library's, as whatever the program itself defines comes first.
///
/// Mesa ends locks that a thread of its own still holds, and frees the memory round them: letting go would then write
/// into what lies there by now. Here the end waits for the holder. Not for ever: that may be the caller.
extern "C" int pthread_mutex_destroy(pthread_mutex_t* mutex) {
    static const auto original = reinterpret_cast<int (*)(pthread_mutex_t*)>(dlsym(RTLD_NEXT, "pthread_mutex_destroy"));
    if (!isInUse)
        return original(mutex);
    timespec end{};
    clock_gettime(CLOCK_MONOTONIC, &end);
    ++end.tv_sec;
    const int result = pthread_mutex_clocklock(mutex, CLOCK_MONOTONIC, &end);
    if (result == 0 || result == EOWNERDEAD) // The lock is ours in both cases.
        pthread_mutex_unlock(mutex);
    return original(mutex);
}

#endif

namespace platform {

void prepareSoftwareDriver() {
#ifdef __GLIBC__
    // Between smaller blocks, what a picture leaves is hardly ever used again; alone, it goes back to the system. Both
    // numbers belong together: with the first alone, the second stays so low that the same memory goes back and forth,
    // and frames come late.
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    mallopt(M_TRIM_THRESHOLD, 64 << 20);
    mallopt(M_ARENA_MAX, 1); // What workers free goes back too.
#endif
}

void noticeDriver(std::string_view name) {
    constexpr std::array SOFTWARE{"llvmpipe", "softpipe", "swrast", "SwiftShader", "Software", "software"};
    isInUse =
        std::ranges::any_of(SOFTWARE, [&](const char* known) { return name.find(known) != std::string_view::npos; });
}

bool isSoftwareDriver() {
    return isInUse;
}

} // namespace platform
