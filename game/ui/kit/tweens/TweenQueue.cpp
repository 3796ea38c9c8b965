#include "game/ui/kit/tweens/TweenQueue.h"

bool TweenQueue::Run(Component& runner, Action<> onFinished) {
  if (std::exchange(_isRunning, true)) return false;
  runner.Start(Play(std::move(onFinished)), this);
  return true;
}

// A tween is off once it has ended, so one that ended at once, or went with its object, holds up nothing.
Routine TweenQueue::Play(Action<> onFinished) {
  for (size_t i = 0; i < _tweenQueue.size(); ++i) {
    const TweenGroup group = _tweenQueue[i];
    const Ref<Tween> last = group();
    if (!last) break;
    while (last && last->Enabled()) co_await NextFrame();
  }
  _isRunning = false;
  onFinished();
}
