#pragma once

#include "engine/objects/Handlers.h"
#include "game/battle/Allowance.h"
#include "game/cellar/Moment.h"
#include "game/ui/kit/widgets/UIButton.h"

class BusyIndicatorController;
class CampaignMap;
class CurrencyButton;
class Label;
class Sprite;

// Starts one scripted battle, from the map or from anywhere else. It shows what the battle costs and how
// often it may still be fought today; when that is used up it offers to buy more, or says when to come back.
// The handlers that the layout gave its button run only while the battle may be fought.
//
// It asks the server for the counters of the battle's map set and then for those of the battle, and cannot be
// clicked until it has both. All parts of the button are optional.
class BattleButton final : public Component, public IEventListener {
 public:
  static void Describe(Type<BattleButton>& type);

  JSON_MEMBER_ENUM(BattleButtonUpdateState, Available, Refreshable, NoMorePlays);
  struct BattleButtonEventData {
    std::string BattleId;
    BattleButtonUpdateState State;
  };
  static constexpr EventName<BattleButtonEventData> BattleButtonUpdatedEvent{"UpdatedBattleButton"};

  Ref<UIButton> button;
  std::vector<Ref<CurrencyButton>> Tachyra;  // other buttons for the same battle, shown and enabled together
  Ref<Label> costLabel, text;
  Ref<Label> centeredText;  // shown instead of the others if there is no price
  Ref<Sprite> icon, background;
  Ref<BusyIndicatorController> Loading;

  // With `ignoreConditions`, a player who cannot pay may go on. With `batchCooldown`, the screen asks for the
  // counters of all its buttons at once, starting with those of the map sets.
  void SetupButton(const std::string& battleProtoId, const std::string& displayText,
                   const std::string& analyticsSt1, const std::string& analyticsSt2, bool ignoreConditions,
                   bool batchCooldown);
  void AskForCounters();                   // call this when something has changed them
  std::optional<Allowance> Today() const;  // empty until the counters have arrived
  void SetEnableState(bool enabled);
  void SetVisible(bool visible);
  void ClickHandler();

  bool HandleEvent(const IEvent& event) override;
  void OnCreated() override { RememberLayout(); }
  void OnFrame() override;
  void OnDestroyed() override;

 private:
  void RememberLayout();
  const CampaignMap* Chapter() const;
  bool Take(const OutpostManager::MapCoolDownData& counters);
  bool Take(const OutpostManager::CoolDownData& counters);

  void ShowLoading(bool isLoading);
  void SetupBattleButton();
  void ShowPrice(const std::optional<Currency>& price);
  void ShowCountdown();

  void Fight();
  void OfferMore(const RefreshOffer& offer);
  void SayWhatIsMissing(const Currency& price);

  // What the layout has set.
  bool _remembered = false;
  Ref<UIButtonSound> _buttonSound;
  UIButtonSound::Sound _originalSound = UIButtonSound::Sound::Default;
  Handlers _originalOnClick;

  std::string _battleId, _displayText, _analyticsSt1, _analyticsSt2;
  std::vector<Currency> _costs;
  bool _ignoreConditions = false, _batchUpdates = false;
  std::optional<OutpostManager::CoolDownData> _cooldownData;
  std::optional<OutpostManager::MapCoolDownData> _mapCooldownData;
  Moment _counters;  // asks for new counters when the day ends
  bool _updateTime = false;
};
