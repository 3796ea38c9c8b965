#include "engine/toolkit/Widget.h"
#include "game/common/HelpersJson.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/GearPrototype.h"
#include "game/data/records/ProtoDBManager.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/cards/AbilityIconHub.h"
#include "game/ui/kit/cards/HelpersHeroCards.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"
#include "game/ui/kit/icons/HelpersIcons.h"

// For pages of the gallery: icons and cards as the game makes them, one for each id, below their object. They
// need the running game.
namespace {

using Size = Helpers::ElementFragmentSize;

constexpr const char* wearer = "brannoch";  // of all gear

class ItemSamples final : public Component {
 public:
  static void Describe(Type<ItemSamples>& type) {
    type.Base<Component>();
    type.Field("kind", &ItemSamples::kind);
    type.Field("ids", &ItemSamples::ids);
    type.Field("size", &ItemSamples::size);
    type.Field("count", &ItemSamples::count);
    type.Field("rank", &ItemSamples::rank);
    type.Field("state", &ItemSamples::state);
  }

  void OnCreated() override {
    const Ref<OstrelApp> app = OstrelApp::Instance();
    if (!app) return;
    for (const std::string& id : ids) {
      if (const Ref<ItemRewardIconHub> icon = MakeIcon(*app, id)) ShowState(*icon);
    }
  }

 private:
  Ref<ItemRewardIconHub> MakeIcon(const OstrelApp& app, const std::string& id) {
    const int64_t amount = ItemRewardIconHub::GetLongFromCountText(count);
    if (kind == "Ability") {
      Helpers::AddItemUItoComponent(this, kind, id, size, false, false)->Get<AbilityIconHub>()->SetData(id);
      return nullptr;
    }
    if (const auto gear = app.GetProtoDB().GetPrototype<GearPrototype>(id)) {
      return Helpers::CreateGearItemUIElement(app, this, *gear, wearer, amount, rank, size, false);
    }
    if (const auto hero = app.GetProtoDB().GetPrototype<CharacterPrototype>(id)) {
      return Helpers::CreateAscensionPointItemUIElement(app, this, *hero, amount, size, false);
    }
    Reward reward = Helpers::RewardAsObject(id, kind, amount, rank);
    reward.SetPotentialRange(count);
    reward.isFirstTimeReward = state == "First";
    return Helpers::CreateItemUIElementForReward(app, reward, this, this, size, false, false);
  }

  void ShowState(ItemRewardIconHub& icon) const {
    icon.SelectItem(state == "Selected");
    icon.SetEnableState(state != "Disabled");
    icon.SetFadeInOut(state == "Fading");
    icon.SetRankStarsActive(state == "Stars" ? 5 : 0);
    if (state == "Flashing") icon.TriggerFlashAnimation("IconFlash", &icon.Owner());
  }

  std::string kind;
  std::vector<std::string> ids;
  Size size = Size::_95;
  std::string count = "0";
  int32_t rank = 0;
  std::string state;
};
const Json::Registered<ItemSamples> registeredItems;

class HeroSamples final : public Component {
 public:
  static void Describe(Type<HeroSamples>& type) {
    type.Base<Component>();
    type.Field("ids", &HeroSamples::ids);
    type.Field("size", &HeroSamples::size);
    type.Field("rank", &HeroSamples::rank);
    type.Field("prestige", &HeroSamples::prestige);
    type.Field("own", &HeroSamples::own);
    type.Field("gray", &HeroSamples::gray);
  }

  void OnCreated() override {
    const Ref<OstrelApp> app = OstrelApp::Instance();
    if (!app) return;
    for (const std::string& id : ids) {
      const Json::Value record = Json::Value::Object(
          {{"ID", id}, {"ProtoID", id}, {"Rank", rank}, {"Level", rank * 9}, {"PrestigeCount", prestige}});
      const auto hero = std::make_shared<CharacterInstance>(app->GetProfile().Services().design, record);
      const Ref<Object> card =
          Helpers::AddCharacterUItoComponent({hero}, this, id, rank, prestige, false, own, size);
      if (gray) card->Get<HeroPickerItemController>()->SetDesaturated(true);
    }
  }

 private:
  std::vector<std::string> ids;
  Size size = Size::_95;
  int32_t rank = 1, prestige = 0;
  bool own = false;  // with the player's shards
  bool gray = false;
};
const Json::Registered<HeroSamples> registeredHeroes;

}  // namespace
