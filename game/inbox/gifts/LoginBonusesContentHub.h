#pragma once

#include "game/cellar/Fields.h"
#include "game/cellar/Listening.h"
#include "game/inbox/letters/InboxTabContentHub.h"

class Grid;
class Label;
class LoginBonusIcon;
class Widget;

// The login bonuses of the month, one for each day. Today's can be collected. This is both a screen of its
// own and a tab of the inbox.
class LoginBonusesContentHub final : public InboxTabContentHub {
 public:
  static void Describe(Type<LoginBonusesContentHub>& type);

  void Setup(const Json::Value& state) override;
  void OnBecameActive() override;
  void OnBecameInactive() override;
  void OnFrame() override;

  // Whether today's gift can be collected. A gift that the server has refused does not count that day.
  static bool HasGift();
  // False while the gift is being requested, too, so that the player sees what it is.
  bool MayClose() const { return !_isAsking && (_collectionInProgress || !HasGift()); }

 private:
  void SetupContent();
  void UpdateResetText();
  void SetCloseButtonState();
  void CollectReward(const Ref<LoginBonusIcon>& icon);
  void OnCollected(const Ref<LoginBonusIcon>& icon, bool agreed);
  Routine Celebrate(Ref<LoginBonusIcon> icon);
  void ShowCloseButton();

  Ref<Grid> iconGrid;
  Ref<LoginBonusIcon> iconTemplate;
  Ref<Label> resetInfoLabel;
  Ref<Widget> closeButton, hint;  // only in the screen, which shows one of them at a time
  AssetId closeButtonVfx;
  float closeButtonFadeDuration = 0.25f;

  Listening _heard;
  std::vector<Ref<LoginBonusIcon>> _icons;
  int64_t _previousRemainingTime = -1;
  bool _collectionInProgress = false, _isAsking = false;
  static inline std::string _refused;  // the player and the day of a refused gift
};
