#include "game/ui/kit/currency/ProfileDataViewElement.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"

static const Json::Registered<ProfileDataViewElement> registered;

void ProfileDataViewElement::Describe(Type<ProfileDataViewElement>& type) {
  type.Base<UIElement>();
  type.Field("_profileData", &ProfileDataViewElement::_profileData);
  type.Field("_icon", &ProfileDataViewElement::_icon);
  type.Field("_type", &ProfileDataViewElement::_type);
}

void ProfileDataViewElement::Setup(ProfileDataType type, const std::string& iconSprite) {
  _type = type;
  const char* currency = type == ProfileDataType::CurrencyEnergy ? Currency::Energy : Currency::Stamina;
  const CurrencyView::OnTextUpdated updated(this, &ProfileDataViewElement::OnTextUpdated);
  _dataView = std::make_unique<CurrencyView>(currency, updated);
  _dataView->AttachToController();
  if (_icon && !iconSprite.empty()) _icon->SetSpriteName(iconSprite);
}

void ProfileDataViewElement::OnTextUpdated(int64_t currencyValue, int64_t currencySoftMaxValue, bool) {
  _profileData->SetText(Culture::Format(currencyValue) + "/" + Culture::Format(currencySoftMaxValue));
}

void ProfileDataViewElement::OnDestroyed() {
  UIElement::OnDestroyed();
  _dataView = nullptr;
}
