#pragma once

#include "engine/toolkit/Button.h"
#include "json/Enum.h"

// Beside a button: what a click on it sounds like.
class UIButtonSound final : public Component {
 public:
  JSON_MEMBER_ENUM(Sound, Default, Forward, Backwards, ClickPositive, Error, OutOfEnergy, BattleConfirm,
                   CollectAchievement, ConfirmPurchase, FalseTap, Select, CardTap, None, LoginBonus,
                   GachaOpen, CharacterLevelUp, GearLevelUp, Purchase, GearRankUp, HeroicRankUp, Star,
                   Tachyra, DailyDrip, Dungeon, Campaign, Teleporter, RoomUnlock, CharacterUnlock, RankUp);
  static void Describe(Type<UIButtonSound>& type);

  Sound ClickSound = Sound::Default;
};

// The button of every screen: it can be locked, or good for one click only, and it can be heard.
class UIButton : public Button {
 public:
  static void Describe(Type<UIButton>& type);

  bool isClickEnabled = true;  // a click on a locked one is heard, and does nothing
  bool singleUse = false;      // locks itself
  bool careful = false;        // costs something: a double click that began elsewhere does not count

  void SetSpriteName(const std::string& name);  // in every state but the pressed one

  void OnClick() override;
  void OnSwitchedOff() override;
};
