#include "game/ui/kit/tweens/TweenQueue.h"

std::optional<RoutineHandle> TweenQueue::Run(Component& runner, Action<> onFinished) {
  if (std::exchange(_isRunning, true)) return std::nullopt;
  return runner.Start(Play(std::move(onFinished)), this);
}

// Does not wait for a tween that has ended at once, was switched off or was destroyed.
Routine TweenQueue::Play(Action<> onFinished) {
  for (size_t i = 0; i < _tweenQueue.size(); ++i) {
    const TweenGroup group = _tweenQueue[i];
    const Ref<Tween> last = group();
    if (!last) break;
    if (!last->Enabled()) continue;
    const auto ended = std::make_shared<bool>(false);  // even if its end starts it again
    last->onFinished.AddOnce([ended] { *ended = true; });
    while (!*ended && last && last->Enabled()) co_await NextFrame();
  }
  const Ref<TweenQueue> self = this;
  onFinished();
  if (self) _isRunning = false;
}
