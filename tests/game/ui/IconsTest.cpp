#include "engine/drawing/ParticleSystem.h"
#include "engine/drawing/WidgetBatch.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Panel.h"
#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/ScrollView.h"
#include "game/assets/AssetManager.h"
#include "game/cellar/LocalizationManager.h"
#include "game/data/records/GearPrototype.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/render/GenericPrefabLoader.h"
#include "game/render/vfx/VFXBase.h"
#include "game/ui/kit/cards/HelpersHeroCards.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"
#include "game/ui/kit/icons/AllianceEmblemHub.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/tooltips/LongTouchTooltipInitiator.h"
#include "game/ui/kit/tooltips/TooltipHub.h"
#include "json/Parser.h"
#include "tests/game/ui/PlayerUIFixture.h"

namespace {

using Size = Helpers::ElementFragmentSize;
using Mask = Helpers::DecoratorMask;

class IconsTest : public PlayerUITest {
 protected:
  void SetUp() override {
    PlayerUITest::SetUp();
    panel = &Place("Panel", *UI().GetOrCreateUIRootNode()).Add<Panel>();
    panel->SetDepth(40);
  }
  static Object& Place(const std::string& name, Object& parent, float y = 0) {
    Object& object = *Object::Create(name, &parent);
    object.SetLayer(parent.Layer());
    object.SetLocalPlace({0, y, 0}, Quat(1, 0, 0, 0), Vec3(1));
    return object;
  }
  SmartUITexture& Streamed(const std::string& name, float y = 0) {
    auto& widget = Place(name, panel->Owner(), y).Add<SmartUITexture>();
    widget.SetTextureName(name);
    return widget;
  }
  Ref<ItemRewardIconHub> IconOf(Reward reward, Size size = Size::_95, Mask mask = Mask::ALL) {
    return Helpers::CreateItemUIElementForReward(App(), reward, panel, panel, size, true, false, mask);
  }
  void Settle() {
    Step(0.05f);
    const auto isLoading = [](const Ref<SmartUITexture>& widget) { return widget->IsLoading(); };
    EXPECT_TRUE(Until(
        [&] { return std::ranges::none_of(panel->Owner().GetAllInTree<SmartUITexture>(), isLoading); }));
    Wait(0.3f);
  }
  static std::string Shown(const Widget& widget) {
    return widget.MainTexture() ? widget.MainTexture()->Name() : "";
  }
  static std::string Decorations(const ItemRewardIconHub& icon) {
    const auto mark = [](const Ref<Widget>& group, const char* sign) {
      return group && group->Owner().ActiveSelf() ? sign : "";
    };
    return std::string() + mark(icon.CountGroup, "C") + mark(icon.AffinityGroup, "A") +
           mark(icon.LevelGroup, "L");
  }

  Ref<Panel> panel;
};

// --- streamed textures

TEST_F(IconsTest, ALongListHoldsOnlyWhatIsOnTheScreen) {
  std::vector<Ref<SmartUITexture>> rows;
  for (int i = 0; i < 100; ++i)
    rows.push_back(&Streamed(i < 10 ? "item_bow" : "portrait_runa", static_cast<float>(i) * -100));
  const auto shown = [&] {
    return std::ranges::count_if(rows, [](const auto& row) { return !Shown(*row).empty(); });
  };
  SmartUITexture& unchecked = Streamed("item_seed", 5000);
  unchecked.EnableVisibilityChecks = false;
  Settle();
  EXPECT_EQ(shown(), 5);
  EXPECT_EQ(rows[0]->Alpha(), 1);
  const Ref<Texture> bow = rows[0]->MainTexture();

  Object::Destroy(Ref<Object>(&unchecked.Owner()));
  panel->Owner().SetLocalPosition({0, 5000, 0});
  Settle();
  EXPECT_EQ(shown(), 9);
  EXPECT_EQ(Shown(*rows[50]), "portrait_runa");
  EXPECT_FALSE(bow) << "somebody still holds it";
}

TEST_F(IconsTest, ATextureThatComesTooLateIsDropped) {
  SmartUITexture& widget = Streamed("portrait_runa");
  std::vector<std::string> told;
  widget.onTextureLoaded = [&](Widget& loaded) { told.push_back(Shown(loaded)); };
  widget.LoadTexture();
  widget.SetTextureName("item_bow");
  EXPECT_TRUE(Until([&] { return !told.empty(); }));
  widget.SetTextureName("item_bow");
  Settle();
  widget.SetTextureName("no_such_picture");
  Settle();
  EXPECT_EQ(told, (std::vector<std::string>{"item_bow", ""})) << "each is asked for once";
}

// This happens when the player's data changes, and a screen makes its icons again.
TEST_F(IconsTest, APictureThatWasThereAMomentAgoIsThereAtOnce) {
  SmartUITexture& before = Streamed("portrait_runa");
  Settle();
  Object::Destroy(Ref<Object>(&before.Owner()));
  SmartUITexture& anew = Streamed("portrait_runa");
  EXPECT_EQ(std::pair(Shown(anew), anew.Alpha()), std::pair(std::string("portrait_runa"), 1.0f));
  Settle();
  EXPECT_EQ(Shown(anew), "portrait_runa");
  anew.SetTextureName("item_bow");
  EXPECT_EQ(Shown(anew), "") << "and no other picture stands in for one that has to be loaded";
}

TEST_F(IconsTest, ATextureWaitsForTheAssetManager) {
  AssetManager& assets = App().GetAssetManager();
  const std::string address = "file://" + built + "/Delivery/Assets/VersionedBundles/22";
  assets.Teardown();
  SmartUITexture& widget = Streamed("item_bow");
  Wait(0.2f);
  EXPECT_FALSE(widget.IsLoading());

  bool hasRoom = false;
  assets.Setup(App().GetAssetManifest(), App().CoroutineRunner(), address, true, 1, [&] { return hasRoom; });
  Wait(0.2f);
  EXPECT_FALSE(widget.IsLoading());
  hasRoom = true;
  Settle();
  EXPECT_EQ(Shown(widget), "item_bow");
  assets.Teardown();
}

TEST_F(IconsTest, AnIconComesFromTheAtlasOrIsStreamedInItsPlace) {
  auto& sprite = Place("Icon", panel->Owner()).Add<Sprite>();
  sprite.SetSize(60, 40);
  sprite.SetAlpha(0.5f);
  SmartUITextureIcon icon(&sprite);
  int told = 0;
  icon.onTextureLoaded = [&](Widget&) { ++told; };
  icon.SetSprite("item_bow");
  Settle();
  const Ref<Widget> streamed = icon.GetCurrentWidget();
  EXPECT_EQ(std::tuple(Shown(*streamed), streamed->Width(), streamed->Alpha(), told),
            std::tuple("item_bow", 60, 0.5f, 2));
  EXPECT_FALSE(sprite.Enabled());

  icon.SetSprite("gold");
  EXPECT_EQ(std::tuple(sprite.Enabled(), streamed->Enabled(), Shown(*streamed), told),
            std::tuple(true, false, "", 2));
  Step(0.05f);
  EXPECT_EQ(told, 3);
}

// --- icons of rewards

TEST(CountTextTest, ARangeCountsAsItsLowerEndUnlessThatIsNothing) {
  const std::pair<const char*, int64_t> cases[] = {{"12", 12}, {"0-5", 5}, {"2-5", 2}, {"-1", -1},
                                                   {"-", 0},   {"", 0},    {"many", 0}};
  for (const auto& [text, count] : cases)
    EXPECT_EQ(ItemRewardIconHub::GetLongFromCountText(text), count) << text;
}

TEST_F(IconsTest, EachKindShowsItsOwnDecorations) {
  const std::tuple<Reward, Mask, const char*> cases[] = {
      {{"proto_currency_tempus", "Currency", 5}, Mask::ALL, "C"},
      {{"proto_currency_tempus", "Currency", 0}, Mask::ALL, ""},
      {{"", "Trophy", 5}, Mask::ALL, "C"},
      {{"", "XP", 5}, Mask::LEVEL, ""},
      {{"shard_runa", "Shard", 5}, Mask::ALL, "CA"},
      {{"shard_runa", "Shard", 5}, Mask::AFFINITY_AND_LEVEL, "A"},
      {{"xpitem_songs", "XPItem", 1}, Mask::ALL, "CL"},
      {{"material_rune", "Material", 0, 2}, Mask::ALL, "L"},
      {{"material_rune", "Material", 3, 0}, Mask::ALL, "C"},
  };
  for (const auto& [reward, mask, shown] : cases) {
    const Ref<ItemRewardIconHub> icon = IconOf(reward, Size::_95, mask);
    EXPECT_EQ(Decorations(*icon), shown) << reward.Type << " " << reward.Amount;
    EXPECT_EQ(icon->Owner().Get<Panel>()->Depth(), 41);
    EXPECT_FALSE(icon->Owner().FindChild("Body/IconHighlight")->ActiveSelf());
  }
  const Ref<ItemRewardIconHub> first = IconOf({"", "XP", 5, 0, true});
  EXPECT_TRUE(first->Owner().FindChild("Body/IconHighlight")->ActiveSelf());
  for (const auto& [text, summary] :
       {std::pair("1500", "1.5K"), {"10-2000", "10-2K"}, {"1-2-3000", "1-2-3000"}}) {
    first->SetItemCount(text, true);
    EXPECT_EQ(first->ItemCount->Text(), summary);
  }
  first->SetItemCount("400-2150", false);
  EXPECT_EQ(first->ItemCount->Text(), "400-2,150");
  EXPECT_EQ(IconOf({"proto_currency_tempus", "Currency", 12500})->ItemCount->Text(), "12,500");
}

TEST_F(IconsTest, WhatCannotBeShownGivesNoIcon) {
  const std::pair<Reward, const char*> cases[] = {
      {{"runa", "Character", 1}, ""},
      {{"nothing", "Currency", 1}, ""},
      {{"", "XP", 0}, "Helpers.CreateItemUIElementForReward: the amount of currency was 0, please fix!"},
      {{"x", "Shard", 1}, "Could not create shardItemUIElement for null shardProto returned on ID: x"},
      {{"x", "Gear", 1}, "Helpers.CreateItemUIElementForReward: The reward type Gear is not handled"},
  };
  for (const auto& [reward, error] : cases) {
    EXPECT_FALSE(IconOf(reward));
    EXPECT_EQ(problems.empty() ? "" : problems.front(), error);
    problems.clear();
  }
  EXPECT_FALSE(IconOf({"proto_currency_tempus", "Currency", 1}, Size::_125));
  EXPECT_EQ(panel->Owner().ChildCount(), 0);
}

TEST_F(IconsTest, EverythingInTheWorldHasAPictureOfItsOwn) {
  const Json::Value records = Json::Parser::ParseFile(built + "/Data/data/ProtoDB.json");
  std::vector<Ref<ItemRewardIconHub>> icons;
  for (const char* type : {"Currency", "Shard", "XPItem", "Material"}) {
    for (const std::string& id : records[type].MemberNames()) icons.push_back(IconOf({id, type, 1, 1}));
  }
  for (const std::string& id : records["Gear"].MemberNames()) {
    const auto gear = App().GetProtoDB().GetPrototype<GearPrototype>(id);
    icons.push_back(Helpers::CreateGearItemUIElement(App(), panel, *gear, "ashka", 0, 1, Size::_95));
  }
  Settle();
  std::set<std::string> pictures;
  for (const Ref<ItemRewardIconHub>& icon : icons) {
    const Ref<SmartUITexture> streamed = icon->Owner().GetInTree<SmartUITexture>();
    const std::string picture = streamed ? Shown(*streamed) : icon->IconSprite->SpriteName();
    EXPECT_TRUE(!picture.empty() && pictures.insert(picture).second) << icon->ProtoID();
  }
  EXPECT_GE(icons.size(), 50u);
}

TEST_F(IconsTest, AHeldIconTellsOfItsItem) {
  const Ref<ItemRewardIconHub> shard = IconOf({"shard_ysolde", "Shard", 2});
  App().GetProfile().InventoryManager().ShardInventoryData.SetItemStackCount("shard_ysolde", 4);
  shard->tooltip->InitiateNow();
  EXPECT_TRUE(Screen::Shows("4 / 10"));
  const Ref<ItemRewardIconHub> inside =
      shard->tooltip->CurrentTooltip()->Owner().GetInTree<ItemRewardIconHub>();
  EXPECT_EQ(inside->ItemCount->Text(), "2");
  EXPECT_FALSE(inside->tooltip->GetTooltipData());

  IconOf({"xpitem_songs", "XPItem", 1})->tooltip->InitiateNow();
  EXPECT_TRUE(Screen::Shows("+1000 experience"));
  EXPECT_TRUE(Screen::Shows("+50% for controllers"));
}

TEST_F(IconsTest, AFlashPlaysRightInFrontOfItsIcon) {
  const Ref<ItemRewardIconHub> icon = IconOf({"", "XP", 5});
  icon->TriggerFlashAnimation("IconFlash", &icon->Owner());
  ASSERT_TRUE(Until([&] { return icon->FlashEffect() != nullptr; }));
  Wait(2);
  const Ref<ParticleSystem> sparks = icon->FlashEffect()->Owner().Child(0).Get<ParticleSystem>();
  EXPECT_GT(sparks->Count(), 0);
  EXPECT_EQ(sparks->Owner().Layer(), Layers::UI);
  EXPECT_EQ(sparks->UsedMaterials().at(0)->Queue(), icon->vfxSortTarget->Batch()->material.Queue() + 1);
  icon->FlashEffect()->EndEffect();
  Step(0.05f);
  EXPECT_FALSE(sparks);

  icon->TriggerFlashAnimation("Character_Gear_Craft");
  ASSERT_TRUE(Until([&] { return icon->FlashEffect() != nullptr; }));
  EXPECT_TRUE(Until([&] { return !icon->FlashEffect(); })) << "it would flash again with each new look at it";
}

TEST_F(IconsTest, EmblemsAndLayoutsComeFromTheBundles) {
  auto& place = Place("Arms", panel->Owner()).Add<Widget>();
  place.SetSize(64, 64);
  const Ref<AllianceEmblemHub> emblem = Helpers::CreateEmblemUIElement(place, Json::Value::Object());
  Object& holder = Place("Holder", panel->Owner());
  holder.Add<GenericPrefabLoader>().prefabName = {"IconFlash"};
  Settle();
  EXPECT_EQ(std::pair(Shown(*emblem->Icon), emblem->Icon->Width()),
            std::pair(std::string("emblem_lantern"), 64));
  EXPECT_TRUE(Until([&] { return holder.ChildCount() > 0; }));
  Wait(0.5f);
  EXPECT_EQ(holder.ChildCount(), 1);
}

// --- cards of heroes

TEST_F(IconsTest, ACardShowsTheHeroOfTheListOrOneMadeUp) {
  const Helpers::Heroes& owned = App().GetProfile().CharacterManager().OwnedCharacters();
  const auto card = [&](const std::string& id, int32_t rank, int32_t prestige, bool own = true) {
    return Helpers::AddCharacterUItoComponent(owned, panel, id, rank, prestige, true, own, Size::_200);
  };
  const auto looks = [](const Ref<Object>& card) {
    std::string text = card->FindChild("Frame")->Get<Sprite>()->SpriteName() + " ";
    for (const Ref<Sprite>& star : card->FindChild("Stars")->GetAllInTree<Sprite>()) {
      if (star->Enabled())
        text += star->SpriteName() == "card_star"          ? "*"
                : star->SpriteName() == "card_star_legend" ? "L"
                                                           : ".";
    }
    if (card->FindChild("Lock")->ActiveSelf()) text += "locked";
    const Ref<Label> shards = card->FindChild("Shards")->GetInTree<Label>();
    return shards ? text + " " + shards->Text() : text;
  };
  App().GetProfile().InventoryManager().ShardInventoryData.SetItemStackCount("shard_maelis", 10);
  EXPECT_EQ(looks(card(owned.at(0)->ProtoID(), 5, 0)), "card_frame *.... 0/15");
  EXPECT_EQ(looks(card("ysolde", 3, 0, false)), "card_frame ***..");
  EXPECT_EQ(looks(card("ysolde", 6, 0, false)), "card_frame_legend L....");
  EXPECT_EQ(looks(card("ysolde", 6, 1, false)), "card_frame_prestige L....");
  EXPECT_EQ(looks(card("ysolde", 0, 0, false)), "card_frame .....");
  EXPECT_EQ(looks(card("ysolde", 0, 0)), "card_frame locked 0/10");
  EXPECT_TRUE(card("maelis", 0, 0)->Get<HeroPickerItemController>()->IsReadyToUnlock());

  const Ref<Object> madeUp =
      Helpers::AddCharacterUItoComponent({}, panel, "runa", 2, 0, true, true, Size::_95, true);
  const Ref<HeroPickerItemController> controller = madeUp->Get<HeroPickerItemController>();
  EXPECT_EQ(controller->CharacterID(), "runa");
  EXPECT_TRUE(controller->pwrLabel->Text().starts_with("Lv "));
  EXPECT_EQ(madeUp->Get<Panel>()->Depth(), 41);

  const auto bar = [&](const char* name) { return madeUp->FindChild(name); };
  const std::pair<float, const char*> healths[] = {{0.2499f, "survival_meter_low"},
                                                   {0.25f, "survival_meter_med"},
                                                   {0.5f, "survival_meter_high"},
                                                   {1.5f, "survival_meter_high"}};
  for (const auto& [health, sprite] : healths) {
    EXPECT_FALSE(bar("Overheal")->ActiveSelf());
    controller->ShowHealthBars(health, 0.4f);
    EXPECT_EQ(bar("Health/Fill")->Get<Sprite>()->SpriteName(), sprite);
  }
  EXPECT_EQ(bar("Overheal")->Get<ProgressBar>()->Value(), 0.5f);
  EXPECT_EQ(bar("Shield")->Get<ProgressBar>()->Value(), 0.4f);
  Settle();
  EXPECT_EQ(Shown(*madeUp->GetInTree<SmartUITexture>()), "portrait_runa");
  EXPECT_FALSE(Helpers::AddCharacterUItoComponent({}, panel, "runa", 1, 0, true, true, Size::_52));
}

TEST_F(IconsTest, AnotherPlayersCardIsFilledOnlyFromTheList) {
  const Json::Value record = Json::Value::Object({{"ID", "7"}, {"ProtoID", "vesh"}, {"Rank", 2}});
  const Helpers::SimpleHeroes theirs = {{App().GetProfile().Services().design, record}};
  const auto portrait = [&](const char* id) {
    return Helpers::AddSimpleCharacterUItoComponent(theirs, panel, id)
        ->GetInTree<SmartUITexture>()
        ->textureName;
  };
  EXPECT_EQ(portrait("vesh"), "portrait_vesh");
  EXPECT_EQ(portrait("runa"), "");
}

}  // namespace
