#include <pthread.h>

#include <atomic>
#include <chrono>
#include <thread>

#include <gtest/gtest.h>

TEST(DriverLockTest, ALockThatIsHeldIsNotTakenDown) {
  pthread_mutex_t lock = PTHREAD_MUTEX_INITIALIZER;
  std::atomic<bool> isHeld = false, isFree = false;
  std::thread holder([&] {
    pthread_mutex_lock(&lock);
    isHeld = true;
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
    isFree = true;
    pthread_mutex_unlock(&lock);
  });
  while (!isHeld) std::this_thread::yield();
  EXPECT_EQ(pthread_mutex_destroy(&lock), 0);
  EXPECT_TRUE(isFree);
  holder.join();
}
