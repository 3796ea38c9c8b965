#pragma once

#include "game/profile/BondManager.h"
#include "game/ui/framework/ScreenOf.h"

class Label;
class MoveIcon;
class UIButton;
class Widget;

// The bonds between the heroes of the shown team, with one page for every two places.
class BondPopupHub final : public ScreenOf<Json::Value> {
 public:
  static constexpr const char* UIKey = "BondPopup";
  static void Describe(Type<BondPopupHub>& type);

  static void Show(int32_t superteamIndex, int32_t bondIndex);

  void OnLeftClicked() { ShowBond(_bondIndex - 1); }
  void OnRightClicked() { ShowBond(_bondIndex + 1); }

  void OnEnter(const Json::Value& query) override;

 private:
  void SetupTabButtons();
  void ShowBond(int32_t bondIndex);
  void PopulateHeroNode(const BondManager::Character& hero, Widget& node, bool inactive);

  Ref<Widget> heroNode1, heroNode2;
  Ref<MoveIcon> bondIcon;
  Ref<Label> bondTitle, bondDescription;
  Ref<Object> leftButton, rightButton, rankRequirementWarning;
  std::vector<Ref<UIButton>> tabButtons;
  std::vector<Ref<Object>> tabSelectedIcons;

  std::vector<BondManager::Pair> _pairs;
  int32_t _bondIndex = -1;
};
