#pragma once

#include "engine/objects/Object.h"
#include "game/profile/SuperteamInstance.h"
#include "game/survival/SurvivalModeManager.h"

class Grid;
class HeroPickerItemController;
class Label;
class Sprite;
class Tween;
class UIButton;
class Widget;

// The looks of a kind of threat.
struct ThreatLook {
  std::string sign;  // "" for an ordinary threat
  Color color;
  std::string bonus, bonusOnMap;  // text ids: before the battle, and on the map

  static ThreatLook Of(ThreatNodePrototype::BonusType type);
};

// The id of the text that tells how dangerous the day has become.
std::string ThreatLevelText(const SurvivalModeManager& run);

// Shows the health and shields that are left on a card. `status` is null for an unhurt hero. The dead are
// gray.
void ShowWounds(HeroPickerItemController& card, const CharacterInstance& hero,
                const CharacterStatusData* status);

// A threat in the list beside the map.
class SurvivalModeMapEventCardUIController final : public Component {
 public:
  using ThreatNode = SurvivalModeManager::ThreatNode;
  static void Describe(Type<SurvivalModeMapEventCardUIController>& type);

  void Setup(const ThreatNode& node, int32_t nodeIndex);
  void SetSelected(bool selected);
  void SetLocked();
  void SetCleared();
  bool IsCleared() const { return _isCleared; }
  bool IsSelected() const { return _isSelected; }
  int32_t GetNodeIndex() const { return _nodeIndex; }
  const std::string& GetProtoID() const { return _protoId; }
  Ref<UIButton> Button() const;

 private:
  Ref<Label> TitleLabel, SubtitleLabel;
  Ref<Sprite> mainSprite, edgeSprite, affinitySprite, lockSprite, checkmarkSprite;
  Ref<Widget> body;
  int32_t _nodeIndex = -1;
  std::string _protoId;
  bool _isCleared = false, _isSelected = false;
};

// A threat on the map.
class SurvivalModeMapMarkerUIController final : public Component {
 public:
  static void Describe(Type<SurvivalModeMapMarkerUIController>& type);

  void Setup(const SurvivalModeManager::ThreatNode& node);
  void PlaySelectedAnim();
  void Deselect();
  const std::string& NodeProtoId() const { return _nodeProtoId; }

 private:
  void Show(const Ref<Sprite>& shown);

  Ref<Sprite> unselectedSprite, selectedSprite, completeSprite;
  Ref<Tween> onSelectedTween;
  std::string _nodeProtoId;
  bool _nodeCleared = false;
};

// The enemies of a threat, its description, and the button for its battle.
class SurvivalModeMapEventInfoUIController final : public Component {
 public:
  static void Describe(Type<SurvivalModeMapEventInfoUIController>& type);

  void Setup(const SurvivalModeManager::ThreatNode& node, int32_t nodeIndex);
  void ShowVersusScreen();

 private:
  Ref<Label> TitleLabel, DescriptionLabel, BonusDescription;
  Ref<Sprite> frameSprite, BonusSign;
  Ref<Grid> enemyGrid;
  int32_t _nodeIndex = -1;
};

// Today's rewards of a tier.
class SurvivalModeMapRewardUIController final : public Component {
 public:
  static void Describe(Type<SurvivalModeMapRewardUIController>& type);

  void Setup(int32_t rewardTier, bool cleared);

 private:
  Ref<Label> numberLabel, threatsClearedLabel;
  Ref<Grid> rewardGrid;
  Ref<Sprite> BGSprite;
  Ref<Widget> body;
};

// The enemies of a threat with their wounds, as cards in a grid, or each in a place of its own.
struct ThreatEnemies {
  explicit ThreatEnemies(const Json::Value& battle);

  SuperteamInstance::Characters enemies;
  const CharacterStatusData* StatusOf(const CharacterInstance& enemy) const;  // null: unhurt
  int32_t Power() const;

 private:
  CharacterStatusMap _statuses;
};
