#pragma once

#include "game/ui/framework/ScreenOf.h"

class CostSlot;
class CurrencyButton;
class Label;
class Widget;

// A row that compares a stat now and at the next level.
class GearStatRow final : public Component {
 public:
  static void Describe(Type<GearStatRow>& type);

  void Show(const std::string& name, float now, float next);

 private:
  Ref<Label> Stat0, StatLevel0;
};

// One piece of a hero's gear: what it gives now and at its next level, and what that level costs.
class HeroGearPopupHub final : public ScreenOf<Json::Value> {
 public:
  static constexpr const char* UIKey = "hero.profileV2.gear";
  static void Describe(Type<HeroGearPopupHub>& type);

  static void Show(const std::string& characterProtoId, const std::string& gearProtoId);

  void OnClose();
  void OnLevelUpGearPieceClick();

  using UIElement::OnExit;
  void OnEnter(const Json::Value& query) override;
  void OnExit(int32_t direction) override;
  void OnBack() override { OnClose(); }

 private:
  void UpdateView();
  void UpdateStats();
  bool UpdateMaterials();  // returns whether something is missing

  Ref<Widget> IconPlacement;
  std::vector<Ref<GearStatRow>> Stats;
  std::vector<Ref<CostSlot>> MaterialsWidget;
  Ref<CurrencyButton> CraftButton;
  Ref<Label> GearName, GearText, NextGearRankNeeded;
  Ref<Object> MaxLevel;

  std::string _characterProtoID, _gearProtoID;
};
