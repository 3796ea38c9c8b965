#pragma once

#include "engine/base/Query.h"
#include "engine/objects/Routine.h"
#include "game/ui/framework/tendrils/PopupBehaviour.h"

class BoxCollider;

struct CallbackActionPopupData final : IPopupData {
  bool blockInput = false;
  Action<PopupBehaviour&> actionCallback;  // closes the pop-up when it is done
};

struct CoroutineActionPopupData final : IPopupData {
  bool blockInput = false;
  Query<Routine(PopupBehaviour&)> actionCoroutine;
  bool autoCloseAtEnd = true;
};

// An invisible pop-up that runs an action when its turn comes. It closes by itself once the owner of that
// action is gone.
class ActionPopupHub final : public PopupBehaviour {
 public:
  static constexpr std::string_view UIKey = "popup.ui.action";
  static void Describe(Type<ActionPopupHub>& type);

  void Setup(const PopupData& shown, bool permanent) override;
  void OnFirstFrame() override;
  void OnFrame() override;

 private:
  Routine RunAction();

  Ref<BoxCollider> shimmCollider;
  std::shared_ptr<CallbackActionPopupData> _callback;  // either this one or the next is set
  std::shared_ptr<CoroutineActionPopupData> _routine;
};
