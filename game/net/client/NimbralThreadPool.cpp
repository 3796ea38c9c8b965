#include "game/net/client/NimbralThreadPool.h"

#include "engine/device/Device.h"
#include "engine/objects/Component.h"

namespace {

Routine RunNextFrame(NimbralThreadPoolJob job) {
  co_await NextFrame();
  job.threadFunc(job.state);
}

}  // namespace

void NimbralThreadPoolExecutor::ExecuteJob(NimbralThreadPoolJob job) {
  {
    const std::lock_guard guard(_lock);
    _jobs.push_back(std::move(job));
  }
  _jobCame.notify_one();
  if (std::ssize(_workers) < std::max(Device::Cores(), 1))
    _workers.emplace_back([this](const std::stop_token& stop) { Work(stop); });
}

void NimbralThreadPoolExecutor::Work(const std::stop_token& stop) {
  std::unique_lock guard(_lock);
  while (_jobCame.wait(guard, stop, [this] { return !_jobs.empty(); })) {
    const NimbralThreadPoolJob job = std::move(_jobs.front());
    _jobs.pop_front();
    guard.unlock();
    job.threadFunc(job.state);
    guard.lock();
  }
}

NimbralThreadCoroutineExecutor::NimbralThreadCoroutineExecutor(Component& runner) : _runner(&runner) {}

void NimbralThreadCoroutineExecutor::ExecuteJob(NimbralThreadPoolJob job) {
  _runner->Start(RunNextFrame(std::move(job)));
}
