#pragma once

#include "game/cellar/Fields.h"
#include "game/cellar/Listening.h"
#include "game/hub/BaseRoomUIController.h"
#include "game/ui/framework/ScreenOf.h"

class CharacterInstance;
class HeroProfilePart;
class Label;
class Sprite;

// A hero's page, in front of the hero in the room. The page itself only says who the hero is. Everything else
// is in its parts, each with a layout of its own in Prefabs/UI/Heroes/Parts/.
class UIHeroProfileHub final : public ScreenOf<Json::Value, BaseRoomUIController> {
 public:
  static constexpr const char* UIKey = "hero.profileV2";
  static void Describe(Type<UIHeroProfileHub>& type);

  // Takes the hero's own id, not the prototype's. In the view of a team, the arrows stay within that team.
  static void Show(const std::string& characterId, bool justUnlocked, bool superTeamView);

  void ShowAgain() { Show(_characterId, false, _superTeamView); }  // after the hero's look has changed

  void OnNextHeroClicked() { ShowNeighbor(1); }
  void OnPrevHeroClicked() { ShowNeighbor(-1); }
  void OnPowerScroreClicked();
  void OnBioClicked();
  void OnClick();  // a tap on the hero
  void OnDrag(Vec2 delta);

  void BlockInput();
  void LockUI() { _lockUI = true; }
  void UnlockUI() { _lockUI = false; }

  using BaseRoomUIController::OnExit;
  void OnEnter(const Json::Value& query) override;
  void OnEntered() override;
  void OnExit(int32_t direction) override;

 protected:
  void OnBackClicked() override;

 private:
  using Heroes = std::vector<std::shared_ptr<CharacterInstance>>;

  void Listen();
  Routine InitHeroProfile();
  void SetupParts();
  std::vector<Ref<HeroProfilePart>> ShownParts() const;
  void ShowWhoItIs();
  void SetupTopBar();
  void UpdatePowerScore();
  void UpdateCharacter();
  void OnLevelUpPanel(bool open);
  void OnGrown();
  void OnBecameALegend();
  void ShowNeighbor(int32_t step);
  Heroes GetOwnedCharacterList() const;

  Ref<Label> characterName, characterSubname, powerScore, prestigeCountLabel;
  Ref<Sprite> classSprite, classDisc;
  Ref<Object> prestigeBadge, arrows;
  Ref<Object> topAnchor;         // hidden while the level-up panel is open
  Ref<Object> fullScreenOpaque;  // behind that panel
  Ref<Object> overlayScrim;      // blocks taps while the hero is being changed

  std::string _characterId;
  std::shared_ptr<CharacterInstance> _character;
  Listening _heard;
  bool _superTeamView = false, _lockUI = false;
};
