#include <dlfcn.h>
#include <gtest/gtest.h>
#include <pthread.h>

#include <atomic>
#include <chrono>
#include <thread>

// Who ends a lock frees the memory round it at once, and its holder would still write there.
TEST(SoftwareDriver, theEndOfALockWaitsForWhoHoldsIt) {
    // As the driver's library finds it.
    const auto end = reinterpret_cast<int (*)(pthread_mutex_t*)>(dlsym(RTLD_DEFAULT, "pthread_mutex_destroy"));
    pthread_mutex_t lock = PTHREAD_MUTEX_INITIALIZER;
    std::atomic<bool> isHeld = false;
    std::atomic<bool> isLetGo = false;
    std::thread holder([&] {
        pthread_mutex_lock(&lock);
        isHeld = true;
        isHeld.notify_one();
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        isLetGo = true;
        pthread_mutex_unlock(&lock);
    });
    isHeld.wait(false);
    EXPECT_EQ(end(&lock), 0);
    EXPECT_TRUE(isLetGo);
    holder.join();
}
