#include "platform/SoftwareDriver.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <pthread.h>

#include <cerrno>
#include <semaphore>
#include <thread>

using namespace std::chrono_literals;

// Who ends a lock frees the memory round it at once, and its holder would still write there. With a graphics card
// nobody does so, and the locks of others are none of our business.
TEST(SoftwareDriver, theEndOfALockWaitsForWhoHoldsIt) {
    // As the driver's library finds it.
    const auto end = reinterpret_cast<int (*)(pthread_mutex_t*)>(dlsym(RTLD_DEFAULT, "pthread_mutex_destroy"));
    for (const auto& [driver, waits] : {std::pair("Mali-G78", false), {"llvmpipe (LLVM 15.0.6, 256 bits)", true}}) {
        platform::noticeDriver(driver);
        pthread_mutex_t lock = PTHREAD_MUTEX_INITIALIZER;
        std::binary_semaphore isHeld(0);
        std::binary_semaphore hasEnded(0);
        std::thread holder([&, patience = waits ? 50ms : 900ms] {
            pthread_mutex_lock(&lock);
            isHeld.release();
            std::ignore = hasEnded.try_acquire_for(patience);
            pthread_mutex_unlock(&lock);
        });
        isHeld.acquire();
        EXPECT_EQ(end(&lock), waits ? 0 : EBUSY) << driver;
        hasEnded.release();
        holder.join();
    }
}
