#pragma once

#include "game/cellar/Listening.h"
#include "game/data/records/Currency.h"
#include "game/ui/framework/ScreenOf.h"

class CharacterInstance;
class CurrencyButton;
class Label;
class Sprite;
class StatChangeRows;
class UIButton;
class Widget;
struct PrestigeCostData;

// The screen for a legend's new beginning: what it gives for good, and what it costs.
class PrestigeHub final : public ScreenOf<Json::Value> {
 public:
  static constexpr const char* UIKey = "prestige.ui";
  static void Describe(Type<PrestigeHub>& type);

  static void Show(const std::string& characterProtoID);

  void ShowPrestigeConfirmPopup();
  void OnBuyShards();
  void OnFindShards();

  void OnEnter(const Json::Value& query) override;
  void OnBack() override;

 private:
  void UpdateInfo();
  void DrawPrestigedStats(const CharacterInstance& hero);
  void SetPrestigeButton(bool enabled);
  void OnPrestigeCharactersLoaded();

  Ref<Widget> heroPickerAnchor, shardsIconPlaceholder;
  Ref<Label> characterNameLabel, characterTaglineLabel, currentPower, newPower;
  Ref<StatChangeRows> stats;
  Ref<Label> shardCountLabel, currencyCountLabel, prestigeDesciption;
  Ref<Sprite> currencyIcon;
  Ref<UIButton> buyButton;
  Ref<Object> findButton;
  Ref<CurrencyButton> prestigeButton;

  std::string _characterProtoID;
  std::shared_ptr<const PrestigeCostData> _costData;
  std::vector<Currency> _currencyCost;
  Listening _heard;
};
