#pragma once

#include "game/battle/Allowance.h"
#include "game/campaign/MapFrameUIController.h"
#include "game/cellar/Moment.h"

class CurrencyButton;
class Label;
class ProgressBar;

// The frame on the map of a live event: how long it is open, how many battles are left today, and, when there
// are none, an offer of more. When the event ends, it tells the player and leaves the map.
class MapLiveEventFrameUIController final : public MapFrameUIController {
 public:
  static constexpr const char* UIKey = "map.frame.liveevent";
  static void Describe(Type<MapLiveEventFrameUIController>& type);

  void RefreshMap();

  void RefreshMapFrame(const Params& param) override;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnFrame() override;

 private:
  void AskForCounters();
  void OnCounted(const OutpostManager::MapCoolDownData& counters);
  void OnMoreBought();
  Allowance Today() const;
  void ShowCounters();
  void UpdateRefreshButton();
  bool IsOpenAt(int64_t time) const;
  bool IsOpen() const;
  void ShowEventTime();
  void ShowCountdown();
  void LeaveClosedEvent();

  Ref<Label> eventTimeLabel, mapCountLabel, mapTimerLabel;
  Ref<ProgressBar> mapCountProgressBar;
  Ref<CurrencyButton> mapRefreshButton;

  std::optional<OutpostManager::MapCoolDownData> _counters;
  int64_t _prevTimeRemaining = -1;
  int64_t _countdownEnd = 0;  // 0 if there is nothing to wait for
  Moment _countsAnew;
  bool _isResetOrRefreshTransactionInFlight = false;
  bool _isLeaving = false;
};
