// What a tap on a hero's card does: it unlocks the hero, or opens the search for the missing shards.
#include "engine/toolkit/Sprite.h"
#include "game/cellar/LocalizationManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/ShardPrototype.h"
#include "game/heroes/FindFrameHubParam.h"
#include "game/heroes/HeroRankUpController.h"
#include "game/heroes/HeroScreens.h"
#include "game/heroes/profile/UIHeroProfileHub.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/HeroShards.h"
#include "game/profile/Profile.h"
#include "game/tutorial/cutscenes/CutsceneManager.h"
#include "game/ui/framework/InputBlocker.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/tendrils/Tendril.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"
#include "game/ui/kit/highlights/ImportantFTUEUIController.h"
#include "game/ui/kit/rewards/WidgetEffect.h"

namespace {

// Blocks taps for as long as it exists, so they work again even if the card is destroyed early.
struct HeldInput {
  HeldInput() {
    InputBlocker::PushBlock();
    Allow(false);
  }
  HeldInput(const HeldInput&) = delete;
  ~HeldInput() {
    InputBlocker::PopBlock();
    if (OstrelApp::Instance()) Allow(true);
  }
  static void Allow(bool clicks) {
    App().GetEventManager().TriggerEvent(HeroPickerItemController::HeroPickerSetClickAbilityEventName,
                                         clicks);
  }
};

}  // namespace

void HeroPickerItemController::OnFindShardsClicked() {
  const auto shard =
      ShownProfile().CharacterManager().GetCharacterByProtoId(_characterPrototypeID)->GetShardPrototype();
  if (!shard) return;
  const int32_t needed = HeroShards::Of(_characterPrototypeID, ShownProfile(), App().GetProfile()).needed;
  FindFrameHubParam{.findType = "Shard",
                    .findId = shard->ProtoID,
                    .findAmount = needed,
                    .findCharId = _characterPrototypeID}
      .Show();
}

void HeroPickerItemController::OnTapToUnlockClicked() {
  tapToUnlockButton->SetActive(false);
  const auto refused = [card = Ref<HeroPickerItemController>(this)] {
    if (card) card->tapToUnlockButton->SetActive(true);
    Helpers::QueueBasicPopup(T("tf_purchase_failed"), T("tf_purchase_failed_please_retry"), T("tf_continue"));
  };
  App().GetHeroRankUpController().PerformCharacterUnlock(_characterPrototypeID,
                                                         {this, [this] { Start(Reveal()); }}, refused);
}

Routine HeroPickerItemController::Reveal() {
  {
    const HeldInput held;
    UISoundManager::Play("Vaporize");
    if (!unlockVFX.empty())
      WidgetEffect::Play(unlockVFX, *vfxCenter, *bottomBorder, WidgetEffect::Position::InFront);
    co_await Seconds(0.2f);  // until the flash hides the portrait
    Setup(nullptr, *App().GetProfile().CharacterManager().GetCharacterByProtoId(_characterPrototypeID), false,
          false, true);
    co_await Seconds(1.5f);
  }
  const auto record = App().GetProtoDB().GetPrototype<CharacterPrototype>(_characterPrototypeID);
  if (record) {
    co_await App().GetCutsceneManager().PlayAndWait(record->characterRevealCutscene, true, false,
                                                    static_cast<int32_t>(TendrilFlag::Transitory));
  }
  App().GetEventManager().QueueEvent(CharacterUnlockCompleteEvent);
  // The new hero is shown at once, wherever the card is.
  if (onClickAction) {
    onClickAction({_characterID, true});
  } else if (SkyholmState::Current()) {
    UIHeroProfileHub::Show(_characterID, true, false);
  } else {  // between two battles there is no room to show the hero in
    const auto hero = App().GetProfile().CharacterManager().GetCharacterById(_characterID);
    ImportantFTUEUIController::Show(T("hero_joined", {{"name", HeroScreens::NameOf(*hero)}}), PivotPoint::Top,
                                    UILayerEnums::ConfirmationLayer, false);
  }
}
