#pragma once

#include "game/ui/framework/UIElement.h"
#include "game/ui/kit/currency/CurrencyView.h"

class Label;
class Sprite;

// "1,234/2,000": the amount and the limit of something that refills.
class ProfileDataViewElement final : public UIElement {
 public:
  JSON_MEMBER_ENUM(ProfileDataType, CurrencyEnergy, CurrencyStamina);
  static void Describe(Type<ProfileDataViewElement>& type);

  void Setup(ProfileDataType type, const std::string& iconSprite = "");

  void OnFirstFrame() override { Setup(_type); }
  void OnDestroyed() override;

 private:
  void OnTextUpdated(int64_t currencyValue, int64_t currencySoftMaxValue, bool firstSet);

  Ref<Label> _profileData;
  Ref<Sprite> _icon;
  ProfileDataType _type = ProfileDataType::CurrencyEnergy;
  std::unique_ptr<CurrencyView> _dataView;
};
