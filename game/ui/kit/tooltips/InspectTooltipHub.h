#pragma once

#include "game/ui/framework/InputDispatcher.h"
#include "game/ui/kit/tooltips/FingerCard.h"

class Label;

// A small card about another player. Its screen contains it from the start, but hidden. A touch elsewhere or
// the back key hides it again.
class InspectTooltipHub final : public FingerCard, public IInputReceiver {
 public:
  static void Describe(Type<InspectTooltipHub>& type);

  void Setup(const std::string& inspectName, const std::string& id, const std::string& previousMenuName,
             Action<> inspectAction, Action<> blockAction, Action<> muteAction);
  void Inspect();
  void Block() { RunAndHide(_blockAction); }
  void Mute() { RunAndHide(_muteAction); }
  void Hide() { Owner().SetActive(false); }

  void OnSwitchedOn() override;
  void OnSwitchedOff() override;
  void OnFrame() override;

  int32_t InputReceiverPriority() const override {  // before the screen below it
    return static_cast<int32_t>(InputProcessorPriority::CoreUISystem) + 1;
  }
  void OnProcessInput(InputType) override { Hide(); }

 private:
  void Place();
  bool Covers(Vec2 point) const;
  void RunAndHide(const Action<>& action);

  Ref<Label> InspectName;
  Ref<Widget> Container;

  std::string _menuName, _profileID;
  Action<> _inspectAction, _blockAction, _muteAction;
  int64_t _shownInFrame = 0;
};
