#include "game/inbox/gifts/DailyDripPopupUI.h"

#include "engine/device/Culture.h"
#include "engine/objects/References.h"
#include "engine/toolkit/Label.h"
#include "game/common/App.h"
#include "game/common/HelpersTexts.h"
#include "game/common/OstrelApp.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/PopupManager.h"

static const Json::Registered<DailyDripPopupUI> registered;

void DailyDripPopupUI::Describe(Type<DailyDripPopupUI>& type) {
  type.Base<PopupBehaviour>();
  JSON_FIELDS(DailyDripPopupUI, Title, Body, Countdown);
  type.Operation("Close", &DailyDripPopupUI::Close);
}

void DailyDripPopupUI::Show() {
  App().GetUIManager().GetPopupManager().QueuePopup(UIKey, {}, UILayerEnums::DefaultScreenOverlayLayer,
                                                    PopupImportance::Important);
}

void DailyDripPopupUI::Setup(const PopupData&, bool) {
  Title->SetText(T("tf_dailydrip_taphold_info_title", {{"name", T("tf_dailydrip_name")}}));
  Body->SetText(T("tf_dailydrip_desc"));
  Start(KeepRefreshing());
}

Routine DailyDripPopupUI::KeepRefreshing() {
  for (;;) {
    Refresh();
    co_await Seconds(1);
  }
}

void DailyDripPopupUI::Refresh() {
  const DailyDripManager& drip = App().GetProfile().DailyDripManager();
  const int64_t left = drip.GetTimeLeftInCooldown();
  Countdown->SetText(
      T(left < 0 ? "tf_dailydrip_taphold_info_body_available" : "tf_dailydrip_taphold_info_body_cooldown",
        {{"name", T("tf_dailydrip_name")},
         {"time", Helpers::PrettyPrintTimeString(left, false, true, true, true)},
         {"fillrate", Culture::Format(drip.GetFillRate())},
         {"amount", Culture::Format(drip.GetCollectableCurrencyAmount())},
         {"max", Culture::Format(drip.GetMaxCurrencyAmount())}}));
}
