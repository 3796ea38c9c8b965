#pragma once

#include "game/heroes/skills/SkillTreeElementHub.h"
#include "game/hub/BaseRoomUIController.h"
#include "game/ui/framework/ScreenOf.h"

class CostSlot;
class CurrencyButton;
class Grid;
class UITopBarHub;

// The page where a hero's moves are improved. The moves are on the left. Next to the hero, it explains the
// chosen move, or what its next step gives and costs.
class SkillTreeHub final : public ScreenOf<Json::Value, BaseRoomUIController> {
 public:
  static constexpr const char* UIKey = "hero.profileV2.skilltree";
  static void Describe(Type<SkillTreeHub>& type);

  static void Show(const std::string& characterId, const std::string& skillId = "");

  void OnEnter(const Json::Value& query) override;

 protected:
  void OnBackClicked() override;

 private:
  using Section = SkillTreeElementHub::Section;

  void ShowTopBar();
  void MakeNodes();
  void UpdateNodes();
  void SelectSkill(const std::string& skillId, Section section);
  void ShowLevels(const MoveModel& move);
  void UpdateUpgradePanel(const MoveModel& move, bool isAscension);
  void UpdateCosts(const MoveModel& move, bool isAscension);

  void UpgradeSkill();
  void OnUpgraded(const std::string& skillId, bool isAscension);
  void FailUpgrade(const std::string& reason);

  Ref<Grid> SkillGrid;
  Ref<Object> SkillElementTemplate;
  Ref<Label> PanelTitle, PanelDesc, PanelRest, LvlDesc, ExtraSectionDesc, RequirementLabel;
  Ref<Object> LevelsSection, ExtraSectionPanelInfo;
  std::vector<Ref<CostSlot>> costs;
  Ref<CurrencyButton> UpgradeButton;
  Ref<UIButton> UpgradeLegendaryButton;

  std::string _characterId, _characterProtoId;
  std::string _skillId;
  Section _section = Section::Icon;
  std::vector<Ref<SkillTreeElementHub>> _skillElements;
  Ref<UITopBarHub> _topBar;
};
