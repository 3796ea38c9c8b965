#pragma once

#include "engine/base/Action.h"
#include "game/profile/ProfileDataController.h"

// Keeps a display of one currency up to date. With a hero's id, talent points are those of that hero.
class CurrencyView final : public Tracked, public IProfileDataView {
 public:
  // Value, what it refills to, and whether this is the first value: that one is shown without a movement.
  using OnTextUpdated = Action<int64_t, int64_t, bool>;

  // The callback has run once when this returns.
  CurrencyView(std::string type, OnTextUpdated onTextUpdated, std::string characterProtoId = "");
  ~CurrencyView() override { DetachFromController(); }

  const std::string& GetCurrencyType() const override { return _currencyType; }
  void UpdateView(int64_t currencyValue, int64_t currencySoftMaxValue) override;
  void ForceUpdateView();
  void AttachToController();
  void DetachFromController();

  // What a hero holds in the player's place; nothing for a currency that is the player's own.
  static std::optional<int64_t> HeroAmount(std::string_view currency, const std::string& characterProtoId);

 private:
  ProfileDataController::Amounts GetData() const;

  std::string _currencyType;
  OnTextUpdated _textUpdatedCB;
  std::string _characterProtoId;
  Ref<ProfileDataController> _controller;
};
