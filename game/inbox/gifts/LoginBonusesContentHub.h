#pragma once

#include "game/cellar/Fields.h"
#include "game/cellar/Listening.h"
#include "game/inbox/letters/InboxTabContentHub.h"

class Grid;
class Label;
class LoginBonusIcon;
class Widget;

// The login bonuses of the month, a day each, of which today's can be taken. It is a screen of its own and a
// tab of the inbox.
class LoginBonusesContentHub final : public InboxTabContentHub {
 public:
  static void Describe(Type<LoginBonusesContentHub>& type);

  void Setup(const Json::Value& state) override;
  void OnBecameActive() override;
  void OnBecameInactive() override;
  void OnFrame() override;

  // Whether today's gift waits. One that the server would not give waits for another day.
  static bool HasGift();
  // Not while the server is asked for it either: the player is to see what comes.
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
  Ref<Widget> closeButton, hint;  // only the screen has them, one at a time
  AssetId closeButtonVfx;
  float closeButtonFadeDuration = 0.25f;

  Listening _heard;
  std::vector<Ref<LoginBonusIcon>> _icons;
  int64_t _previousRemainingTime = -1;
  bool _collectionInProgress = false, _isAsking = false;
  static inline std::string _refused;  // to whom, and on which day
};
