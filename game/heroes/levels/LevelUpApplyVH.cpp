#include "game/heroes/levels/LevelUpApplyVH.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Slider.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/HelpersTexts.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/data/records/XPItemPrototype.h"
#include "game/heroes/levels/HeroLevelUpUC.h"
#include "game/tutorial/FTUEManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/icons/HelpersIcons.h"

static const Json::Registered<LevelUpApplyVH> registered;

struct LevelUpApplyVH::PopupParams final : IPopupData {
  PopupParams(std::string hero, std::string item)
      : CharacterProtoId(std::move(hero)), XpItemProtoId(std::move(item)) {}
  std::string CharacterProtoId, XpItemProtoId;
};

void LevelUpApplyVH::Describe(Type<LevelUpApplyVH>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(LevelUpApplyVH, headerLabel, appliedAmountLabel, cannotApplyLabel, xpSlider, xpItemPlaceholder);
  type.Operation("OnApply", &LevelUpApplyVH::OnApply);
  type.Operation("OnClear", &LevelUpApplyVH::OnClear);
  type.Operation("OnClose", &LevelUpApplyVH::OnBack);
  type.Operation("OnLeftButton", &LevelUpApplyVH::OnLeftButton);
  type.Operation("OnRightButton", &LevelUpApplyVH::OnRightButton);
  type.Operation("OnSliderUpdate", &LevelUpApplyVH::OnSliderUpdate);
}

void LevelUpApplyVH::Show(const std::string& characterProtoId, const std::string& xpItemProtoId) {
  App().GetPopupManager().QueuePopup(UIKey, std::make_shared<PopupParams>(characterProtoId, xpItemProtoId),
                                     UILayerEnums::DefaultPopoverLayer);
}

// Starts with as many as lead to the top level. The last one may be partly wasted, unless it is a book.
void LevelUpApplyVH::Setup(const PopupData& data, bool) {
  const auto params = Expect<PopupParams>(data);
  if (!params) return;
  HeroLevelUpUC& cart = App().GetHeroLevelUpController();
  const std::string& hero = params->CharacterProtoId;
  _item = params->XpItemProtoId;
  _before = cart.LineOf(_item).ShoppingCartCount;
  _left = cart.LineOf(_item).GetRemainingCount();
  _most = std::min(_left, cart.GetQuantityToMaxLevel(hero, _item) - _before);
  _wasted = _most * cart.GetAmountXPFromItem(hero, _item) - cart.XPToMaxLevel(hero);

  headerLabel->SetText(T("tf_herolevel_apply_header"));
  cannotApplyLabel->SetText(T("tf_cant_apply_all", {{"wastedXp", std::to_string(_wasted)}}));
  const auto record = App().GetProtoDB().GetPrototype<XPItemPrototype>(_item);
  Helpers::CreateXPItemUIElement(App(), xpItemPlaceholder, *record, 0, Helpers::ElementFragmentSize::_95,
                                 false);
  cart.SetSelected(_item);
  xpSlider->SetNumberOfSteps(_most);
  Choose(_wasted > 0 && record->Rank > 1 ? _most - 1 : _most);
  App().GetFTUEManager().TriggerEvent("XPAmountSelect");
}

void LevelUpApplyVH::Teardown() {
  if (OstrelApp::Instance()) App().GetHeroLevelUpController().SetSelected("");
}

// If the player taps on two items at once, this opens twice, and the first choice may leave no room for more.
void LevelUpApplyVH::Choose(int32_t units) {
  _chosen = std::clamp(units, std::min(1, _most), _most);
  const float place = _most > 1 ? static_cast<float>(_chosen - 1) / static_cast<float>(_most - 1) : 1;
  xpSlider->SetValue(place);
  App().GetHeroLevelUpController().UpdateXpItemShoppingCartCount(_item, _before + _chosen);
  appliedAmountLabel->SetText(Culture::Format(_chosen) + "/" + Culture::Format(_left));
  SetShown(cannotApplyLabel, _chosen == _most && _wasted > 0);
}

void LevelUpApplyVH::Step(int32_t units) {
  Choose(_chosen + units);
}

void LevelUpApplyVH::OnSliderUpdate() {
  const int32_t units = 1 + Helpers::RoundToInt(static_cast<float>(_most - 1) * xpSlider->Value());
  if (_most > 0 && units != _chosen) Choose(units);
}

void LevelUpApplyVH::OnClear() {
  App().GetHeroLevelUpController().UpdateXpItemShoppingCartCount(_item, 0);
  Close();
}

void LevelUpApplyVH::OnBack() {
  App().GetHeroLevelUpController().UpdateXpItemShoppingCartCount(_item, _before);
  Close();
}
