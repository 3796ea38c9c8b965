#pragma once

#include "game/battle/Allowance.h"
#include "game/cellar/Listening.h"
#include "game/events/EventScheduleManager.h"
#include "game/missions/find/FindElementHub.h"

class BattleButton;
class CurrencyButton;
class SmartUITexture;

// A battle that drops the item. A tap shows it on the map. The buttons fight it at once, sweep it, or buy
// more tries.
class FindBattleElementHub final : public Component, public IFindElement {
 public:
  static void Describe(Type<FindBattleElementHub>& type);

  void Setup(FindElementHub& row, std::shared_ptr<const UserFindBattleData> source, Action<> onExpired);
  const UserFindBattleData& Source() const { return *_source; }
  bool IsLocked() const { return _isLocked; }

  void OnBattleClicked();
  void OnAutoResolveClicked();
  void OnRefreshMapClicked();

  const IUserFindData* FindData() const override { return _source.get(); }
  bool OnElementClick() override;
  void OnFrame() override;

 private:
  void Listen();
  void ListenToSchedule();
  void ShowTexts();
  void ShowTimeRemaining();
  void SetUpButtons();
  void RefreshState();
  void SetClosed(bool closed);
  void OnSwept(const OutpostManager::Results& results);
  std::optional<RefreshOffer> MoreOfMap() const;
  bool CanBeSwept() const;
  void ShowShortcuts();

  Ref<SmartUITexture> texture;
  Ref<Object> openLook, lockedLook;
  Ref<BattleButton> battleButton;
  Ref<CurrencyButton> autoResolveButton, refreshBattleButton;

  Ref<FindElementHub> _row;
  std::shared_ptr<const UserFindBattleData> _source;
  Action<> _onExpired;
  bool _isLocked = false;
  bool _isClosed = false;  // whether the map or the event is closed
  int64_t _shownTime = -1;
  Listening _heard;
};
