#include "game/teams/SuperteamHeroNameController.h"

#include "engine/objects/World.h"
#include "engine/toolkit/Sprite.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/hub/CharacterSpawner.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/CharacterManager.h"
#include "game/teams/room/SuperteamLayout.h"
#include "game/teams/room/SuperteamSkyholmRoom.h"
#include "game/ui/framework/UIAnimationUtils.h"
#include "game/ui/kit/widgets/HoldButtonElement.h"

static const Json::Registered<SuperteamDragDropSource> registeredSource;
static const Json::Registered<SuperteamHeroNameController> registered;

void SuperteamDragDropSource::Setup(const std::string& characterID, Action<const std::string&> onTap,
                                    Action<const std::string&> onTapAndHold) {
  _onTap = std::move(onTap);
  _onTapAndHold = std::move(onTapAndHold);
  const Ref<HoldButtonElement> button = Owner().Get<HoldButtonElement>();
  if (!button) return;
  button->RegisterHoldCallback(App().GetGlobalConfig().touchHoldTime,
                               {this, [this, characterID] { _onTapAndHold(characterID); }}, {},
                               {this, [this, characterID] { _onTap(characterID); }});
}

void SuperteamHeroNameController::Describe(Type<SuperteamHeroNameController>& type) {
  type.Base<Component>();
  JSON_FIELDS(SuperteamHeroNameController, heroNameLabel, damageTypeSprite, Shadow, emptyColor, filledColor,
              dragTarget, emptyStatsContainer, filledStatsContainer, divider, DragHeight);
  JSON_FIELDS(SuperteamHeroNameController, statsScoreLabel, statsStrengthLabel, statsAgilityLabel,
              statsStaminaLabel);
}

void SuperteamHeroNameController::SetCharacter(const std::string& characterID, int32_t slot,
                                               Action<const std::string&> onClicked,
                                               Action<const std::string&> onTapAndHold) {
  const auto hero =
      App().GetHeroLibraryUIController().CurrentProfileInspecting().CharacterManager().GetCharacterById(
          characterID);
  _characterID = hero ? characterID : "";
  SetShown(damageTypeSprite, hero != nullptr);
  SetShown(Shadow, hero != nullptr);
  SetShown(filledStatsContainer, hero != nullptr);
  SetShown(emptyStatsContainer, !hero && App().GetHeroLibraryUIController().IsMyProfileInspecting());
  SetShown(statsScoreLabel, hero != nullptr);
  heroNameLabel->SetTint(hero ? filledColor : emptyColor);
  heroNameLabel->SetText(T(hero ? hero->GetName() : "tf_empty_caps"));
  if (hero) ShowHero(*hero);

  const Ref<SuperteamDragDropSource> source = dragTarget->Owner().GetInTree<SuperteamDragDropSource>();
  if (source && hero) source->Setup(characterID, std::move(onClicked), std::move(onTapAndHold));
  if (source && !hero) source->Setup("", {}, {});
  AnchorOver(slot);
}

void SuperteamHeroNameController::ShowHero(const CharacterInstance& hero) {
  Shadow->SetSpriteName(hero.PrestigeCount() > 0 ? "hero_name_prestige"
                        : hero.IsAscended()      ? "hero_name_legendary"
                                                 : "hero_name_heroic");
  damageTypeSprite->SetSpriteName(UIAnimationUtils::DamageTypeToSprite.at(hero.GetDamageType()));
  statsScoreLabel->SetText(std::to_string(hero.GetPower()));
  statsStrengthLabel->SetText(std::to_string(hero.GetStatAsInt(HeroStat::Strength)));
  statsAgilityLabel->SetText(std::to_string(hero.GetStatAsInt(HeroStat::Agility)));
  statsStaminaLabel->SetText(std::to_string(hero.GetStatAsInt(HeroStat::Stamina)));
}

void SuperteamHeroNameController::ShowDividerTo(const Ref<SuperteamHeroNameController>& next) {
  _next = next;
  divider->SetActive(next != nullptr);
}

// Large figures stand further apart, so the middle between two names is not always at the same distance.
void SuperteamHeroNameController::OnFrame() {
  if (!_next || !_next->dragTarget) return;
  const float way = dragTarget->Owner().ToLocal(_next->dragTarget->Owner().Position()).x;
  divider->SetLocalPosition({way / 2, divider->LocalPosition().y, 0});
}

// --- above the figure

void SuperteamHeroNameController::AnchorOver(int32_t slot) {
  CleanUpFloaters();
  _floatersUI = World::FindFirst<FloatersUIController>();
  if (!_floatersUI) return;  // it stays where the layout has put it
  const Ref<SkyholmState> hub = SkyholmState::Current();
  const auto room = hub ? As<SuperteamSkyholmRoom>(hub->GetRoom(SuperteamSkyholmRoom::RoomName)) : nullptr;
  const auto places = room ? room->ActivePositions() : nullptr;
  const auto node = places ? places->GetNode(slot) : nullptr;
  if (!node) return;

  _floaterPoint = Object::Create("Floater Target", &node->Owner());
  _floaterPoint->SetPosition(node->Owner().Position() + Vec3(0, DragHeight, 0));
  dragTarget->Owner().SetName("Place" + std::to_string(slot + 1));  // it is about to leave its card
  _floaterId =
      _floatersUI->BindFloaterToObject(_floaterPoint, &dragTarget->Owner(),
                                       static_cast<int32_t>(FloatersUIController::FloaterType::Other), false);
}

void SuperteamHeroNameController::CleanUpFloaters() {
  if (!_floatersUI || _floaterId < 0) return;
  _floatersUI->UnbindFloater(std::exchange(_floaterId, FloatersUIController::noHandle));
  Object::Destroy(_floaterPoint);
}

// The floating parts are not children of the card any more.
void SuperteamHeroNameController::OnDestroyed() {
  CleanUpFloaters();
  if (dragTarget) Object::Destroy(&dragTarget->Owner());
}
