// The software renderer treats a part of the picture as finished while the thread that has drawn it is still
// releasing that part's lock. The part is then freed at once, and the thread writes into memory that now
// belongs to somebody else. So whenever any library destroys a lock, this first waits until nobody holds it.
#include <dlfcn.h>
#include <pthread.h>

#include <cerrno>
#include <ctime>

extern "C" int pthread_mutex_destroy(pthread_mutex_t* lock) noexcept {
  static const auto destroy =
      reinterpret_cast<int (*)(pthread_mutex_t*)>(dlsym(RTLD_NEXT, "pthread_mutex_destroy"));
  constexpr timespec moment{.tv_sec = 0, .tv_nsec = 200'000};
  constexpr int mostMoments = 100;  // a lock that is never released is destroyed all the same
  int held = pthread_mutex_trylock(lock);
  for (int i = 0; held == EBUSY && i < mostMoments; ++i) {
    nanosleep(&moment, nullptr);
    held = pthread_mutex_trylock(lock);
  }
  if (held == 0) pthread_mutex_unlock(lock);
  return destroy(lock);
}
