#include "game/heroes/skills/SkillTreeHub.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "game/analytics/TrackingManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/rules/MoveModel.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/heroes/HeroScreens.h"
#include "game/heroes/gear/CostSlot.h"
#include "game/heroes/room/HeroesSkyholmRoom.h"
#include "game/heroes/skills/HeroSkillTreeController.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUEManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/flow/Screens.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/widgets/UITopBarHub.h"
#include "json/Text.h"

static const Json::Registered<SkillTreeHub> registered;

using namespace HeroScreens;

namespace {

HeroSkillTreeController& Logic() {
  return App().GetSkillTreeController();
}

SkillTreeElementHub::Section SectionNamed(const std::string& name) {
  for (const auto& [member, value] : EnumTableOf(SkillTreeElementHub::Section()).Members()) {
    if (Json::AsciiLower(std::string(member)) == Json::AsciiLower(name))
      return static_cast<SkillTreeElementHub::Section>(value);
  }
  return SkillTreeElementHub::Section::Icon;
}

}  // namespace

void SkillTreeHub::Describe(Type<SkillTreeHub>& type) {
  type.Base<BaseRoomUIController>();
  JSON_FIELDS(SkillTreeHub, SkillGrid, SkillElementTemplate, PanelTitle, PanelDesc, PanelRest, LvlDesc,
              ExtraSectionDesc, RequirementLabel, LevelsSection, ExtraSectionPanelInfo, costs, UpgradeButton,
              UpgradeLegendaryButton);
  type.Operation("UpgradeSkill", &SkillTreeHub::UpgradeSkill);
}

void SkillTreeHub::Show(const std::string& characterId, const std::string& skillId) {
  App().GetURLHandler().HandleURL(
      "ui://show?uikey=hero.profileV2.skilltree&uirollback=safe&uitransition=None&uilayer=DefaultScreenLayer&"
      "characterID=" +
      characterId + "&skillID=" + skillId);
}

// --- opening and closing

void SkillTreeHub::OnEnter(const Json::Value& query) {
  _characterId = query["characterID"].Text();
  const auto hero = App().GetProfile().CharacterManager().GetCharacterById(_characterId);
  if (!hero) throw std::invalid_argument("The player has no hero " + _characterId);
  _characterProtoId = hero->ProtoID();

  const auto room = std::make_shared<HeroesSkyholmRoomParams>();
  room->characterID = _characterId;
  SetRoom(HeroesSkyholmRoom::RoomName, room);
  App().GetFTUEManager().TriggerEvent("SelectFirstTalent");
  ShowTopBar();
  MakeNodes();

  const auto moves = HeroSkillTreeController::ShownMoves(*hero);
  const HeroSkillTreeController::Choice& before = Logic().lastChoice;
  if (!IsFirstInstantiation() && before.characterId == _characterId) {
    SelectSkill(before.skillId, static_cast<Section>(before.section));
  } else if (const std::string skill = query["skillID"].Text();
             Logic().GetMoveModel(_characterProtoId, skill)) {
    SelectSkill(skill, SectionNamed(query["SkillTreeElementSectionSelected"].Text()));
  } else if (!moves.empty()) {
    SelectSkill(moves.front()->Id, Section::Icon);
  }
}

void SkillTreeHub::ShowTopBar() {
  const auto hero = HeroOf(_characterProtoId);
  UITopBarHub::UITopBarParams params{.name = T("tf_skilltree_topbar_title", {{"name", NameOf(*hero)}}),
                                     .includeNativeShare = true,
                                     .currencies = {Currency::HeroPoints},
                                     .characterProtoId = _characterProtoId,
                                     .onBack = {this, &SkillTreeHub::OnBackClicked}};
  if (hero->IsAscended()) params.currencies.push_back(Currency::TalentPoints);
  _topBar = UITopBarHub::Show(*this, params);
}

void SkillTreeHub::OnBackClicked() {
  Screens::Leave(PanelId);
}

// --- the moves

void SkillTreeHub::MakeNodes() {
  for (const auto& move : HeroSkillTreeController::ShownMoves(*HeroOf(_characterProtoId))) {
    const Ref<Object> copy = Object::Copy(*SkillElementTemplate, &SkillGrid->Owner());
    copy->SetName(move->Id);
    copy->SetActive(true);
    const Ref<SkillTreeElementHub> node = copy->Get<SkillTreeElementHub>();
    node->onSelected = {this, &SkillTreeHub::SelectSkill};
    _skillElements.push_back(node);
  }
  SkillGrid->Reposition();
  UpdateNodes();
}

void SkillTreeHub::UpdateNodes() {
  const auto hero = HeroOf(_characterProtoId);
  const auto moves = HeroSkillTreeController::ShownMoves(*hero);
  for (size_t i = 0; i < std::min(moves.size(), _skillElements.size()); ++i)
    _skillElements[i]->UpdateSkill(*hero, *moves[i]);
}

// --- the chosen move

void SkillTreeHub::SelectSkill(const std::string& skillId, Section section) {
  const auto move = Logic().GetMoveModel(_characterProtoId, skillId);
  if (!move) return;
  const bool isAscension = section == Section::LegendaryButton;
  if (section != Section::Icon && Logic().IsMaxLevel(_characterProtoId, *move, isAscension))
    section = Section::Icon;
  _skillId = skillId;
  _section = section;
  Logic().lastChoice = {_characterId, skillId, static_cast<int32_t>(section)};

  PanelTitle->SetText(T(move->Name));
  const LocalizationManager& loc = App().GetLocalizationManager();
  const auto hero = HeroOf(_characterProtoId);
  PanelDesc->SetText(HeroSkillTreeController::GetPanelDescription(loc, *hero, *move, true));
  PanelRest->SetText(HeroSkillTreeController::GetRest(loc, *hero, *move));
  for (const Ref<SkillTreeElementHub>& node : _skillElements) node->SetSelected(skillId, section);
  LevelsSection->SetActive(section == Section::Icon);
  ExtraSectionPanelInfo->SetActive(section != Section::Icon);
  ExtraSectionDesc->Owner().SetActive(section != Section::Icon);
  section == Section::Icon ? ShowLevels(*move) : UpdateUpgradePanel(*move, isAscension);
  PanelDesc->Owner().Parent()->Get<Table>()->Reposition();
}

// Levels that the hero has not reached yet are gray.
void SkillTreeHub::ShowLevels(const MoveModel& move) {
  std::string text = T("tf_skilltree_baseleveldesc");
  const int32_t level = Logic().GetCurrentSkillLevel(_characterProtoId, move, false);
  for (int32_t i = 0; i < std::ssize(move.CommonUpgrades); ++i) {
    text += "\n" + std::string(i == level ? "[7583B3]" : "") + T("tf_skilltree_leveldesc") +
            std::to_string(i + 2) + "  " + T(move.CommonUpgrades[i].UpgradeDescription);
  }
  LvlDesc->SetText(text);
}

void SkillTreeHub::UpdateUpgradePanel(const MoveModel& move, bool isAscension) {
  const MoveUpgrade& next = *Logic().NextUpgrade(_characterProtoId, move, isAscension);
  const std::string brings = T(next.UpgradeDescription);
  ExtraSectionDesc->SetText(isAscension ? "[ffcf57]" + brings + "[-]" : brings);
  SetShown(UpgradeButton, !isAscension);
  SetShown(UpgradeLegendaryButton, isAscension);
  const bool isReady = Logic().CanPerformMoveUpgrade(_characterProtoId, move, isAscension);
  if (!isAscension)
    UpgradeButton->UpdateCurrency(next.Price(), T("tf_upgrade"), "", "",
                                  {.showInvalidClickMessage = false, .currencyPrompt = true});
  UpgradeButton->SetEnableState(isReady);
  UpgradeLegendaryButton->SetIsEnabled(isReady);
  RequirementLabel->SetText(Logic().GetMissingRequirements(_characterProtoId, move, isAscension));
  UpdateCosts(move, isAscension);
}

void SkillTreeHub::UpdateCosts(const MoveModel& move, bool isAscension) {
  const MoveUpgrade& next = *Logic().NextUpgrade(_characterProtoId, move, isAscension);
  const auto& held = App().GetProfile().InventoryManager().GearMaterials;
  size_t used = 0;
  for (const MoveUpgradeCost& cost : next.MaterialCosts) {
    if (used == costs.size()) break;
    costs[used++]->ShowMaterial({cost.Id, held.GetItemCountForRank(cost.Id, 0), cost.Amount, 0},
                                _characterProtoId);
  }
  if (next.AscendedPointsCost > 0 && used < costs.size())
    costs[used++]->ShowTalentPoints(_characterProtoId, HeroOf(_characterProtoId)->AscendedTalentPoints(),
                                    next.AscendedPointsCost);
  CostSlot::ShowFirst(costs, used);
}

// --- improving a move

void SkillTreeHub::UpgradeSkill() {
  const auto move = Logic().GetMoveModel(_characterProtoId, _skillId);
  const bool isAscension = _section == Section::LegendaryButton;
  UpgradeButton->SetEnableState(false);
  UpgradeLegendaryButton->SetIsEnabled(false);
  const auto learned = [this, skillId = _skillId, isAscension](const Json::Value&) {
    OnUpgraded(skillId, isAscension);
  };
  App().GetProfile().PerformCharacterMoveUpgrade(
      _characterId, _skillId, Logic().GetCurrentSkillLevel(_characterProtoId, *move, isAscension) + 1,
      isAscension, {this, learned}, {this, &SkillTreeHub::FailUpgrade});
}

void SkillTreeHub::OnUpgraded(const std::string& skillId, bool isAscension) {
  const auto hero = HeroOf(_characterProtoId);
  const auto move = Logic().GetMoveModel(_characterProtoId, skillId);
  const int32_t level = Logic().GetCurrentSkillLevel(_characterProtoId, *move, isAscension);
  const auto& track = isAscension ? move->AscensionUpgrades : move->CommonUpgrades;
  TrackingManager::Current().SkillLevelUp(*hero, skillId, track.at(level - 1).Price());
  UISoundManager::Play("RankUp");
  UpdateNodes();
  for (const Ref<SkillTreeElementHub>& node : _skillElements) {
    if (node->Owner().Name() == skillId) node->CreateVFX(isAscension, level);
  }
  if (_topBar) _topBar->ForceUpdateCurrencyViews(Currency::TalentPoints);
  SelectSkill(_skillId, _section);
}

void SkillTreeHub::FailUpgrade(const std::string& reason) {
  LoggingManager::LogWarning("SkillTreeHub: " + reason);
  Helpers::QueueBasicPopup(T("tf_skilltree_upgradefail_title"), T("tf_skilltree_upgradefail_desc"),
                           T("tf_continue"));
  SelectSkill(_skillId, _section);
}
