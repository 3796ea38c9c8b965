#pragma once

#include "game/ui/kit/tooltips/FingerCard.h"

class Label;

// A small card about another player, which a screen holds ready and hidden. A touch elsewhere hides it again.
class InspectTooltipHub final : public FingerCard {
 public:
  static void Describe(Type<InspectTooltipHub>& type);

  void Setup(const std::string& inspectName, const std::string& id, const std::string& previousMenuName,
             Action<> inspectAction, Action<> blockAction, Action<> muteAction);
  void Inspect();
  void Block() { RunAndHide(_blockAction); }
  void Mute() { RunAndHide(_muteAction); }
  void Hide() { Owner().SetActive(false); }

  void OnFrame() override;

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
