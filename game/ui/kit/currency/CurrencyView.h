#pragma once

#include "engine/base/Action.h"
#include "game/profile/ProfileDataController.h"

// Keeps a display of one currency up to date. With a hero's id, talent points are those of that hero.
class CurrencyView final : public Tracked, public IProfileDataView {
 public:
  // The value, its limit for refills, and whether this is the first value, which is shown without animation.
  using OnTextUpdated = Action<int64_t, int64_t, bool>;

  // Runs the callback once before it returns.
  CurrencyView(std::string type, OnTextUpdated onTextUpdated, std::string characterProtoId = "");
  ~CurrencyView() override { DetachFromController(); }

  const std::string& GetCurrencyType() const override { return _currencyType; }
  void UpdateView(int64_t currencyValue, int64_t currencySoftMaxValue) override;
  void ForceUpdateView();
  void AttachToController();
  void DetachFromController();

  // The amount that belongs to the hero; null for a currency that belongs to the player.
  static std::optional<int64_t> HeroAmount(std::string_view currency, const std::string& characterProtoId);

 private:
  ProfileDataController::Amounts GetData() const;

  std::string _currencyType;
  OnTextUpdated _textUpdatedCB;
  std::string _characterProtoId;
  Ref<ProfileDataController> _controller;
};
