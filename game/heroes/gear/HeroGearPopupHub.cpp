#include "game/heroes/gear/HeroGearPopupHub.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "game/cellar/FrameworkHelpers.h"
#include "game/cellar/LoggingManager.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/GearPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/StatPrototype.h"
#include "game/heroes/HeroEvents.h"
#include "game/heroes/HeroScreens.h"
#include "game/heroes/gear/CostSlot.h"
#include "game/profile/Profile.h"
#include "game/tutorial/FTUEManager.h"
#include "game/tutorial/FTUESeenFlags.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/icons/ItemRewardIconHub.h"

static const Json::Registered<GearStatRow> registeredRow;
static const Json::Registered<HeroGearPopupHub> registered;

using namespace HeroScreens;

namespace {

const HeroGearController& Gear() {
  return App().GetHeroGearController();
}

// Each stat now and at the next level. If there is no next level yet, both are the same.
std::map<HeroStat, std::pair<float, float>> CompareStats(const std::string& hero, const std::string& piece) {
  std::map<HeroStat, std::pair<float, float>> stats;
  const bool goesOn = !Gear().IsMaxLevel(hero, piece, Shown()) && !Gear().IsGearCrafted(hero, piece, Shown());
  for (const auto& [stat, value] : Gear().GetGearStats(hero, piece, Shown()))
    stats[stat] = {value, goesOn ? 0 : value};
  if (!goesOn) return stats;
  for (const auto& [stat, value] : Gear().GetNextLevelGearStats(hero, piece, Shown()))
    stats[stat].second = value;
  return stats;
}

}  // namespace

void GearStatRow::Describe(Type<GearStatRow>& type) {
  type.Base<Component>();
  JSON_FIELDS(GearStatRow, Stat0, StatLevel0);
}

void GearStatRow::Show(const std::string& name, float now, float next) {
  Stat0->SetText(name);
  const float change = next - now;
  const auto format = [](float value) { return std::abs(value - std::round(value)) < 0.001f ? "N0" : "N2"; };
  const std::string difference = " [" + std::string(change > 0 ? "8CBF6A" : "E8795A") + "](" +
                                 (change > 0 ? "+" : "") + Culture::Format(change, format(next)) + ")";
  StatLevel0->SetText(Culture::Format(now, format(now)) + (change == 0 ? "" : difference));
}

void HeroGearPopupHub::Describe(Type<HeroGearPopupHub>& type) {
  type.Base<UIElement>();
  JSON_FIELDS(HeroGearPopupHub, IconPlacement, Stats, MaterialsWidget, CraftButton, GearName, GearText,
              NextGearRankNeeded, MaxLevel);
  type.Operation("OnClose", &HeroGearPopupHub::OnClose);
  type.Operation("OnLevelUpGearPieceClick", &HeroGearPopupHub::OnLevelUpGearPieceClick);
}

void HeroGearPopupHub::Show(const std::string& characterProtoId, const std::string& gearProtoId) {
  App().GetURLHandler().HandleURL(
      "ui://show?uikey=hero.profileV2.gear&uirollback=safe&uiflags=Overlay&uilayer=DefaultPopoverLayer&"
      "characterProtoID=" +
      characterProtoId + "&gearProtoID=" + gearProtoId);
}

void HeroGearPopupHub::OnEnter(const Json::Value& query) {
  _characterProtoID = query["characterProtoID"].Text();
  _gearProtoID = query["gearProtoID"].Text();
  UpdateView();
  // The lesson lets the player tap only the button, so it must not start unless the button works.
  if (!App().GetProfile().ProfileData().HasSeen(FTUESeenFlags::Gear) &&
      Gear().IsGearCraftable(_characterProtoID, _gearProtoID, Shown()))
    App().GetFTUEManager().TriggerEvent("GearCraft");
}

void HeroGearPopupHub::OnExit(int32_t) {
  if (const Ref<OstrelApp> app = OstrelApp::Instance()) app->GetFTUEManager().TriggerEvent("ReturnBattle");
}

void HeroGearPopupHub::OnClose() {
  CloseOverlay(UIKey);
}

void HeroGearPopupHub::UpdateView() {
  const auto gear = App().GetProtoDB().GetPrototype<GearPrototype>(_gearProtoID);
  if (!gear) throw std::invalid_argument("There is no gear " + _gearProtoID);
  GearName->SetText(T(gear->Name));
  GearText->SetText(T(gear->Description));
  FrameworkHelpers::ClearChildrenUnderRootObject(IconPlacement->Owner());
  Helpers::CreateGearItemUIElement(App(), IconPlacement, *gear, _characterProtoID, 0,
                                   HeroOf(_characterProtoID)->GetPieceOfGearLevel(_gearProtoID),
                                   Helpers::ElementFragmentSize::_200, false);
  UpdateStats();

  const bool isLast = Gear().IsMaxLevel(_characterProtoID, _gearProtoID, Shown());
  const bool isCrafted = Gear().IsGearCrafted(_characterProtoID, _gearProtoID, Shown());
  const bool isMissing = UpdateMaterials();
  MaxLevel->SetActive(isLast);
  SetShown(CraftButton, !isLast);
  CraftButton->UpdateCurrency(
      std::vector{Gear().GetGearCraftingCost(_characterProtoID, _gearProtoID, Shown())}, T("tf_craft"), "",
      "", {.showInvalidClickMessage = false, .currencyPrompt = true});
  CraftButton->SetEnableState(Gear().GearHaveAllMaterial(_characterProtoID, _gearProtoID, Shown()));
  NextGearRankNeeded->SetText(isLast      ? ""
                              : isCrafted ? T("tf_gear_requirednextrank")
                              : isMissing ? T("tf_insufficient_gear_material_text")
                                          : "");
}

void HeroGearPopupHub::UpdateStats() {
  const auto stats = CompareStats(_characterProtoID, _gearProtoID);
  auto stat = stats.begin();
  for (const Ref<GearStatRow>& row : Stats) {
    SetShown(row, stat != stats.end());
    if (stat == stats.end()) continue;
    const auto record = CombatUtils::GetPrototypeFromHeroStat(App().GetProtoDB(), stat->first);
    row->Show(record ? T(record->Abbreviation) : "", stat->second.first, stat->second.second);
    ++stat;
  }
}

bool HeroGearPopupHub::UpdateMaterials() {
  const auto materials = Gear().GetGearRecipeMaterials(_characterProtoID, _gearProtoID, Shown());
  for (size_t i = 0; i < std::min(MaterialsWidget.size(), materials.size()); ++i)
    MaterialsWidget[i]->ShowMaterial(materials[i], _characterProtoID);
  CostSlot::ShowFirst(MaterialsWidget, materials.size());
  return !std::ranges::all_of(materials, &HeroGearController::GearMaterial::HasNecessaryCount);
}

// The page behind the pop-up shows the new piece.
void HeroGearPopupHub::OnLevelUpGearPieceClick() {
  CraftButton->SetEnableState(false);
  const auto made = [piece = _gearProtoID](const Json::Value&) {
    CloseOverlay(UIKey);
    App().GetEventManager().TriggerEvent(HeroEvents::GearStatusUpdated, piece);
    // Queued behind the event about the new profile, which draws the icons anew.
    App().GetEventManager().QueueEvent(HeroEvents::GearVFXTriggered, piece);
  };
  const auto refused = [](const std::string& reason) {
    LoggingManager::LogWarning("Character gear level up failed! " + reason);
    CloseOverlay(UIKey);
    Helpers::QueueBasicPopup(T("tf_gear_failcraft_title"), T("tf_gear_failcraft_desc"), T("tf_continue"));
  };
  Gear().LevelUpGearPiece(_characterProtoID, _gearProtoID, {this, made}, {this, refused});
}
