#pragma once

#include "engine/toolkit/Button.h"
#include "json/Enum.h"

// Beside a button: the sound of a click on it.
class UIButtonSound final : public Component {
 public:
  JSON_MEMBER_ENUM(Sound, Default, Forward, Backwards, ClickPositive, Error, OutOfEnergy, BattleConfirm,
                   CollectAchievement, ConfirmPurchase, FalseTap, Select, CardTap, None, LoginBonus,
                   GachaOpen, CharacterLevelUp, GearLevelUp, Purchase, GearRankUp, HeroicRankUp, Star,
                   Tachyra, DailyDrip, Dungeon, Campaign, Teleporter, RoomUnlock, CharacterUnlock, RankUp);
  static void Describe(Type<UIButtonSound>& type);

  Sound ClickSound = Sound::Default;
};

// The button for all screens. It can be locked, or allow only one click, and it plays a sound.
class UIButton : public Button {
 public:
  static void Describe(Type<UIButton>& type);

  bool isClickEnabled = true;  // if not, a click only plays the sound for an error
  bool singleUse = false;      // locks itself after a click
  bool careful = false;        // costs something: a double click that began elsewhere does not count

  void SetSpriteName(const std::string& name);  // in every state but the pressed one

  void OnClick() override;
  void OnSwitchedOff() override;
};
