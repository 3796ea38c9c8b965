#include "game/ui/kit/currency/CurrencyView.h"

#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"

CurrencyView::CurrencyView(std::string type, OnTextUpdated onTextUpdated, std::string characterProtoId)
    : _currencyType(std::move(type)),
      _textUpdatedCB(std::move(onTextUpdated)),
      _characterProtoId(std::move(characterProtoId)) {
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    _controller = &app->GetProfile().ProfileDataController();
  ForceUpdateView();
}

std::optional<int64_t> CurrencyView::HeroAmount(std::string_view currency,
                                                const std::string& characterProtoId) {
  if (currency != Currency::TalentPoints || characterProtoId.empty()) return std::nullopt;
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return 0;
  const std::vector<CharacterManager::Character>& owned =
      app->GetProfile().CharacterManager().OwnedCharacters();
  const CharacterManager::Character hero = CharacterManager::GetCharacterByProtoId(characterProtoId, owned);
  return hero ? hero->AscendedTalentPoints() : 0;
}

ProfileDataController::Amounts CurrencyView::GetData() const {
  if (const std::optional<int64_t> amount = HeroAmount(_currencyType, _characterProtoId)) return {*amount, 0};
  return _controller ? _controller->GetDataCurrency(_currencyType) : ProfileDataController::Amounts();
}

void CurrencyView::UpdateView(int64_t currencyValue, int64_t currencySoftMaxValue) {
  // The controller knows only what belongs to the player.
  const std::optional<int64_t> ofHero = HeroAmount(_currencyType, _characterProtoId);
  _textUpdatedCB(ofHero.value_or(currencyValue), ofHero ? 0 : currencySoftMaxValue, false);
}

void CurrencyView::ForceUpdateView() {
  const ProfileDataController::Amounts amounts = GetData();
  _textUpdatedCB(amounts.currency, amounts.currencySoftMax, true);
}

void CurrencyView::AttachToController() {
  if (_controller) _controller->AddView(*this);
}

void CurrencyView::DetachFromController() {
  if (_controller) _controller->RemoveView(*this);
}
