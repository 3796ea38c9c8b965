#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/base/Tracked.h"

class Component;

struct NimbralThreadPoolJob {
  std::function<void(const std::any&)> threadFunc;
  std::any state;  // what it is called with
};

// Decides where and when a job runs. None runs inside the call.
class INimbralThreadExecutor : public Tracked {
 public:
  virtual void ExecuteJob(NimbralThreadPoolJob job) = 0;
};

// Work for later. It keeps no queue of its own: each job goes to the executor at once.
class NimbralThreadPool {
 public:
  void Setup(INimbralThreadExecutor& executor) { _executor = &executor; }
  void Teardown() { _executor = nullptr; }
  void QueueWork(std::function<void(const std::any&)> threadFunc, std::any state = {}) {
    _executor->ExecuteJob({std::move(threadFunc), std::move(state)});
  }

 private:
  Ref<INimbralThreadExecutor> _executor;
};

// On other threads, one for each core at most. Such a job touches nothing of the game, not even the log, and
// does not throw. When the executor goes, it waits for all that it was given.
class NimbralThreadPoolExecutor final : public INimbralThreadExecutor {
 public:
  void ExecuteJob(NimbralThreadPoolJob job) override;

 private:
  void Work(const std::stop_token& stop);

  std::mutex _lock;  // over the jobs
  std::condition_variable_any _jobCame;
  std::deque<NimbralThreadPoolJob> _jobs;
  std::vector<std::jthread> _workers;  // last: they end before what they use
};

// On the main thread, a frame later.
class NimbralThreadCoroutineExecutor final : public INimbralThreadExecutor {
 public:
  explicit NimbralThreadCoroutineExecutor(Component& runner);
  void ExecuteJob(NimbralThreadPoolJob job) override;

 private:
  const Ref<Component> _runner;
};
