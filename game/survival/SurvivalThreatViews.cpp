#include "game/survival/SurvivalThreatViews.h"

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/Tweens.h"
#include "game/cellar/Files.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/cellar/ServerTime.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ArenaPrototype.h"
#include "game/profile/Profile.h"
#include "game/survival/SurvivalModeVersusUIHub.h"
#include "game/survival/SurvivalRewardsManager.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/icons/ItemRewardIconHub.h"
#include "game/ui/kit/widgets/UIButton.h"

namespace {

const Json::Registered<SurvivalModeMapEventCardUIController> eventCard;
const Json::Registered<SurvivalModeMapMarkerUIController> marker;
const Json::Registered<SurvivalModeMapEventInfoUIController> eventInfo;
const Json::Registered<SurvivalModeMapRewardUIController> reward;

// The id of the text with the name of the battle's place.
std::string RegionOf(const std::string& scriptedBattle) {
  const auto arena = ArenaPrototype::OfBattle(App().GetProtoDB(), scriptedBattle);
  return arena ? std::string(arena->RegionName) : "";
}

std::string TextOf(const std::string& id) {
  return id.empty() ? "" : T(id);
}

}  // namespace

ThreatLook ThreatLook::Of(ThreatNodePrototype::BonusType type) {
  using enum ThreatNodePrototype::BonusType;
  switch (type) {
    case HeroNode:
      return {"heroes",
              {0.88f, 0.69f, 0.37f, 1},
              "tf_survival_mode_heroes_bonus_desc",
              "tf_survival_mode_map_hero_bonus_desc"};
    case VillainNode:
      return {"skull",
              {0.73f, 0.55f, 0.85f, 1},
              "tf_survival_mode_villains_bonus_desc",
              "tf_survival_mode_map_villain_bonus_desc"};
    case MysticNode:
      return {"class_controller",
              {0.44f, 0.72f, 0.85f, 1},
              "tf_survival_mode_mystical_bonus_desc",
              "tf_survival_mode_map_mystical_bonus_desc"};
    case EnergyNode:
      return {"class_striker",
              {0.55f, 0.75f, 0.42f, 1},
              "tf_survival_mode_energy_bonus_desc",
              "tf_survival_mode_map_energy_bonus_desc"};
    case PhysicalNode:
      return {"class_bruiser",
              {0.91f, 0.47f, 0.35f, 1},
              "tf_survival_mode_physical_bonus_desc",
              "tf_survival_mode_map_physical_bonus_desc"};
    case None:
      break;
  }
  return {"", {0.58f, 0.63f, 0.78f, 1}, "", ""};
}

std::string ThreatLevelText(const SurvivalModeManager& run) {
  if (run.NumNodesCleared == run.TotalNodes()) return "tf_survival_mode_threat_level_cleared";
  const int32_t special = run.SpecialTiersCleared();
  return special == 0   ? "tf_survival_mode_threat_level_easy"
         : special == 1 ? "tf_survival_mode_threat_level_med"
                        : "tf_survival_mode_threat_level_hard";
}

void ShowWounds(HeroPickerItemController& card, const CharacterInstance& hero,
                const CharacterStatusData* status) {
  const auto maximum = static_cast<float>(std::max(hero.MaxHP(), 1));
  status ? card.ShowHealthBars(static_cast<float>(status->Health()) / maximum,
                               static_cast<float>(status->Shields()) / maximum)
         : card.ShowHealthBars(1, 0);
  card.SetupHealthTooltip();
  SetShown(card.pwrLabel, false);  // the bars are in its place
  if (status && status->IsDead()) card.SetDesaturated(true);
}

// --- the enemies

ThreatEnemies::ThreatEnemies(const Json::Value& battle) {
  for (const Json::Value& record : battle["DefenderCharacterData"].Elements())
    enemies.push_back(std::make_shared<CharacterInstance>(App().GetProfile().Services().design, record));
  for (const auto& [id, status] : battle["DefenderCharacterStatus"].Members())
    _statuses[std::string(id)] = CharacterStatusData::FromJson(status);
}

const CharacterStatusData* ThreatEnemies::StatusOf(const CharacterInstance& enemy) const {
  return _statuses.contains(enemy.ID()) ? &_statuses.at(enemy.ID()) : nullptr;
}

int32_t ThreatEnemies::Power() const {
  int32_t power = 0;
  for (const auto& enemy : enemies) power += enemy->GetPower();
  return power;
}

// --- the card

void SurvivalModeMapEventCardUIController::Describe(Type<SurvivalModeMapEventCardUIController>& type) {
  type.Base<Component>();
  JSON_FIELDS(SurvivalModeMapEventCardUIController, TitleLabel, SubtitleLabel, mainSprite, edgeSprite,
              affinitySprite, lockSprite, checkmarkSprite, body);
}

Ref<UIButton> SurvivalModeMapEventCardUIController::Button() const {
  return Owner().Get<UIButton>();
}

void SurvivalModeMapEventCardUIController::Setup(const ThreatNode& node, int32_t nodeIndex) {
  _nodeIndex = nodeIndex;
  _protoId = node.NodeProtoId;
  const auto design = node.PrototypeNode();
  TitleLabel->SetText(design ? T(design->Name) : "");
  SubtitleLabel->SetText(TextOf(RegionOf(node.ScriptedBattle())));
  const ThreatLook look = ThreatLook::Of(design ? design->Type : ThreatNodePrototype::BonusType::None);
  affinitySprite->SetSpriteName(look.sign.empty() ? "attack" : look.sign);
  affinitySprite->SetTint(look.color);
  edgeSprite->SetTint(look.color);
}

void SurvivalModeMapEventCardUIController::SetSelected(bool selected) {
  if (std::exchange(_isSelected, selected) == selected) return;
  mainSprite->SetSpriteName(selected ? "panel_selected" : "panel_light");
  SetShown(edgeSprite, selected);
  TweenPosition::Begin(body->Owner(), 0.1f, Vec3(selected ? 8 : 0, 0, 0));
}

void SurvivalModeMapEventCardUIController::SetLocked() {
  SetShown(lockSprite, true);
}

void SurvivalModeMapEventCardUIController::SetCleared() {
  _isCleared = true;
  SetShown(checkmarkSprite, true);
  TitleLabel->SetAlpha(0.55f);
  SubtitleLabel->SetAlpha(0.55f);
  affinitySprite->SetAlpha(0.4f);
}

// --- the marker

void SurvivalModeMapMarkerUIController::Describe(Type<SurvivalModeMapMarkerUIController>& type) {
  type.Base<Component>();
  JSON_FIELDS(SurvivalModeMapMarkerUIController, unselectedSprite, selectedSprite, completeSprite,
              onSelectedTween);
}

void SurvivalModeMapMarkerUIController::Show(const Ref<Sprite>& shown) {
  for (const Ref<Sprite>& sprite : {unselectedSprite, selectedSprite, completeSprite})
    SetShown(sprite, sprite == shown);
}

void SurvivalModeMapMarkerUIController::Setup(const SurvivalModeManager::ThreatNode& node) {
  _nodeProtoId = node.NodeProtoId;
  _nodeCleared = node.Cleared;
  Show(node.Cleared ? completeSprite : unselectedSprite);
}

void SurvivalModeMapMarkerUIController::PlaySelectedAnim() {
  if (_nodeCleared) return;
  Show(selectedSprite);
  onSelectedTween->ResetToBeginning();
  onSelectedTween->PlayForward();
}

void SurvivalModeMapMarkerUIController::Deselect() {
  if (!_nodeCleared) Show(unselectedSprite);
}

// --- the panel

void SurvivalModeMapEventInfoUIController::Describe(Type<SurvivalModeMapEventInfoUIController>& type) {
  type.Base<Component>();
  JSON_FIELDS(SurvivalModeMapEventInfoUIController, TitleLabel, DescriptionLabel, BonusDescription, BonusSign,
              frameSprite, enemyGrid);
  type.Operation("ShowVersusScreen", &SurvivalModeMapEventInfoUIController::ShowVersusScreen);
}

void SurvivalModeMapEventInfoUIController::Setup(const SurvivalModeManager::ThreatNode& node,
                                                 int32_t nodeIndex) {
  _nodeIndex = nodeIndex;
  const auto design = node.PrototypeNode();
  const auto* threat = node.PrototypeThreat();
  TitleLabel->SetText(TextOf(RegionOf(node.ScriptedBattle())));
  DescriptionLabel->SetText(threat ? T(threat->Description) : "");
  const ThreatLook look = ThreatLook::Of(design ? design->Type : ThreatNodePrototype::BonusType::None);
  SetShown(BonusSign, !look.sign.empty());
  if (!look.sign.empty()) BonusSign->SetSpriteName(look.sign);
  BonusSign->SetTint(look.color);
  frameSprite->SetTint(look.color);
  BonusDescription->SetText(TextOf(look.bonusOnMap));

  FrameworkHelpers::ClearChildrenUnderRootObject(enemyGrid->Owner());
  const ThreatEnemies threats(node.BattleJson);
  for (const auto& enemy : threats.enemies) {
    const auto card = HeroPickerItemController::Create(Files::heroPrefab_70, *enemyGrid, *enemy);
    card->Owner().SetLocalScale(Vec3(0.84f));
    ShowWounds(*card, *enemy, threats.StatusOf(*enemy));
  }
  enemyGrid->Reposition();
}

void SurvivalModeMapEventInfoUIController::ShowVersusScreen() {
  if (const auto* node = App().GetSurvivalModeManager().GetNodeByIndex(_nodeIndex))
    SurvivalModeVersusUIHub::Show(*node, _nodeIndex);
}

// --- a tier

void SurvivalModeMapRewardUIController::Describe(Type<SurvivalModeMapRewardUIController>& type) {
  type.Base<Component>();
  JSON_FIELDS(SurvivalModeMapRewardUIController, numberLabel, threatsClearedLabel, rewardGrid, BGSprite,
              body);
}

void SurvivalModeMapRewardUIController::Setup(int32_t rewardTier, bool cleared) {
  numberLabel->SetText(std::to_string(rewardTier));
  threatsClearedLabel->SetText(T(rewardTier == 1 ? "tf_survival_mode_map_threats_cleared_singular"
                                                 : "tf_survival_mode_map_threats_cleared_plural"));
  const bool isNext = App().GetSurvivalModeManager().NumNodesCleared + 1 == rewardTier;
  BGSprite->SetSpriteName(isNext ? "panel_selected" : "panel_light");
  numberLabel->SetGradient(isNext);
  for (const Reward& pays :
       App().GetSurvivalRewardsManager().GetRewardsForTier(rewardTier, ServerTime::Now)) {
    const auto icon = Helpers::CreateItemUIElementForReward(App(), pays, rewardGrid, rewardGrid,
                                                            Helpers::ElementFragmentSize::_52, false, false);
    if (!icon) continue;
    icon->SetEnableState(!cleared);
  }
  rewardGrid->Reposition();
  body->SetAlpha(cleared ? 0.5f : 1);
}
