#include "game/battle/results/PlayerLevelUpCard.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Tweens.h"
#include "game/cellar/LocalizationManager.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/tables/UnlockableObjectsData.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/kit/rewards/WidgetEffect.h"
#include "game/ui/kit/tweens/TweenValue.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<PlayerLevelUpCard> registered;

void PlayerLevelUpCard::Describe(Type<PlayerLevelUpCard>& type) {
  type.Base<Component>();
  JSON_FIELDS(PlayerLevelUpCard, Heading, TextDescription, BaseNumberDescription, AddedNumberDescription,
              ButtonText, Texture, Button, vfxCenter);
}

void PlayerLevelUpCard::Setup(LevelUpCardType cardType, Action<> onClickAction, float waitTime,
                              const UnlockableObjectEntry* unlockData) {
  const LocalizationManager& texts = App().GetLocalizationManager();
  switch (_cardType = cardType) {
    case LevelUpCardType::EnergyRefill:
      Show("quenta_levelup_image_energyrefill_001", "level_up_refill", "tf_herolevel_energy_refilled",
           "VFX_User_Level_Up_Plus");
      break;
    case LevelUpCardType::MaxEnergyIncrease:
      Show("quenta_levelup_image_pvecap_001", "level_up_energy", "tf_herolevel_max_energy_increased",
           "VFX_User_Level_Up_Arrows");
      break;
    case LevelUpCardType::LevelCapIncrease:
      Show("quenta_levelup_image_herocap_001", "level_up_heroes", "tf_herolevel_hero_levelcap_increased",
           "VFX_User_Level_Up_Arrows");
      ButtonText->SetText(texts.T("tf_herolevel_upgrade"));
      break;
    case LevelUpCardType::SkyholmUnlock:
      Show(unlockData->Icon, unlockData->Name, unlockData->Description, unlockData->VfxName);
      ButtonText->SetText(texts.T("tf_herolevel_go_now"));
      break;
  }
  if (onClickAction) Button->onClick.Set(std::move(onClickAction));
  Start(Appear(waitTime));
}

void PlayerLevelUpCard::Show(const std::string& picture, const std::string& headingId,
                             const std::string& textId, std::string effect) {
  const LocalizationManager& texts = App().GetLocalizationManager();
  _picture.emplace(Texture).SetSprite(picture);
  Heading->SetText(texts.T(headingId));
  TextDescription->SetText(texts.T(textId));
  _vfxName = std::move(effect);
}

Routine PlayerLevelUpCard::Appear(float waitTime) {
  Widget& card = *Owner().Get<Widget>();
  card.SetAlpha(0);
  co_await Seconds(waitTime);
  card.SetAlpha(1);
  PopIn(Owner());
  UISoundManager::Play("RewardArrives");
  if (!_vfxName.empty())
    WidgetEffect::Play(_vfxName, vfxCenter->Owner(), *vfxCenter, WidgetEffect::Position::InFront);
}

void PlayerLevelUpCard::PopIn(Object& object, float from) {
  constexpr float half = 0.1f;
  object.SetActive(true);
  object.SetLocalScale(Vec3(from));
  const Action<> settle(&object, [&object] { TweenScale::Begin(object, half, Vec3(1)); });
  TweenScale::Begin(object, half, Vec3(1.2f)).onFinished.AddOnce(settle);
}

void PlayerLevelUpCard::TweenInNumbers() {
  if (_cardType != LevelUpCardType::MaxEnergyIncrease) return;
  const Profile& profile = App().GetProfile();
  const int64_t before = profile.GetCurrencySoftMax(Currency::Energy, -profile.NewLevels);
  const int64_t now = profile.GetCurrencySoftMax(Currency::Energy);
  const Action<> showGain(this, [this, gain = now - before] {
    AddedNumberDescription->SetText("[00FF00](+" + Culture::Format(gain) + ")");
    AddedNumberDescription->Owner().SetActive(true);
  });
  Object& number = BaseNumberDescription->Owner();
  number.SetActive(true);
  TweenValue::Begin(number, 0.2f, static_cast<float>(before), static_cast<float>(now))
      .onFinished.Set(showGain);
}

void PlayerLevelUpCard::TweenInButton() {
  if (!Button->onClick.IsEmpty()) PopIn(Button->Owner());
}
