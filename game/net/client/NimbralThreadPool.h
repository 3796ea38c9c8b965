#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/base/Tracked.h"

class Component;

struct NimbralThreadPoolJob {
  std::function<void(const std::any&)> threadFunc;
  std::any state;  // the function's argument
};

// Decides where and when a job runs, but never runs it inside the call.
class INimbralThreadExecutor : public Tracked {
 public:
  virtual void ExecuteJob(NimbralThreadPoolJob job) = 0;
};

// Runs jobs later. It has no queue itself, but passes each job to the executor at once.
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

// Runs jobs on other threads, at most one per core. These jobs must not use anything of the game, not even
// the log, and must not throw. The destructor waits until all jobs are done.
class NimbralThreadPoolExecutor final : public INimbralThreadExecutor {
 public:
  void ExecuteJob(NimbralThreadPoolJob job) override;

 private:
  void Work(const std::stop_token& stop);

  std::mutex _lock;  // protects the jobs
  std::condition_variable_any _jobCame;
  std::deque<NimbralThreadPoolJob> _jobs;
  std::vector<std::jthread> _workers;  // last, because they must end before the members that they use
};

// Runs jobs on the main thread, one frame later.
class NimbralThreadCoroutineExecutor final : public INimbralThreadExecutor {
 public:
  explicit NimbralThreadCoroutineExecutor(Component& runner);
  void ExecuteJob(NimbralThreadPoolJob job) override;

 private:
  const Ref<Component> _runner;
};
