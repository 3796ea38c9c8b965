#include "engine/drawing/Animator.h"
#include "engine/toolkit/Button.h"
#include "engine/toolkit/Panel.h"
#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/UICamera.h"
#include "game/combat/view/camera/CombatCamera.h"
#include "game/data/config/ChatConfigManager.h"
#include "game/data/tables/ProgressionDataManager.h"
#include "game/events/EventSelectionMenuUIController.h"
#include "game/hub/BaseSkyholmRoomParams.h"
#include "game/hub/SkyholmEdgeArrow.h"
#include "game/hub/SkyholmLabelUIHub.h"
#include "game/hub/SkyholmRoom.h"
#include "game/hub/SkyholmRoomLockUIHub.h"
#include "game/hub/screen/SkyholmEventTimerUIHub.h"
#include "game/profile/Profile.h"
#include "game/render/motion/CharacterAnimationController.h"
#include "game/render/vfx/VFXBase.h"
#include "game/store/StoreHub.h"
#include "game/store/parcels/HeroRewardDisplay.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/kit/floating/FloatersUIController.h"
#include "game/ui/kit/highlights/UIHighlightController.h"
#include "json/Parser.h"
#include "tests/game/hub/Fixtures.h"

namespace {

using Names = std::vector<std::string>;

std::string HeroOf(const Object& figure) {
  return figure.Name().substr(0, figure.Name().find('('));
}

Names FiguresOn(const Object& place) {
  Names names;
  for (const Ref<Animator>& figure : place.GetAllInTree<Animator>()) names.push_back(HeroOf(figure->Owner()));
  return names;
}

TEST_F(HubTest, APlayerArrivesWalksIntoARoomAndBack) {
  EXPECT_EQ(Hud()->userLevelLabel->Text(), "Level 1");
  EXPECT_TRUE(App().GetUIManager().IsLayerEmpty(UILayerEnums::DefaultScreenLayer)) << "the start is over";
  EXPECT_EQ(FiguresOn(Hub()->GetRoom("HeroesRoom")->Owner()), (Names{"brannoch", "ashka", "selwyn"}));
  EXPECT_EQ(FiguresOn(Hub()->GetRoom("MissionsRoom")->Owner()), Names()) << "its hero has not joined yet";
  const Vec3 overview = Eye();

  TapOnRoom("DailySpinRoom");
  ASSERT_TRUE(Until([] { return IsAtRest() && Hub()->GetActiveRoom(); }));
  EXPECT_EQ(Hub()->GetActiveRoomName(), "Wheel");
  EXPECT_FALSE(Hud() || World::FindFirst<SkyholmLabelUIHub>());
  EXPECT_NE(Eye(), overview);

  Back();
  ASSERT_TRUE(Until(IsInHub));
  EXPECT_FALSE(Hub()->GetActiveRoom());
  EXPECT_EQ(Eye(), overview);
  EXPECT_EQ(World::FindAll<SkyholmLabelUIHub>().size(), 9u) << "each name once";
}

TEST_F(HubTest, TheCameraFollowsADragAndItsEndsSpringBack) {
  const float middle = Eye().x;
  Drag(PixelOf("HeroesRoom"), -200);
  EXPECT_GT(Eye().x, middle + 2) << "also from a room";
  EXPECT_FALSE(Hub()->GetActiveRoom()) << "a drag is no tap";

  Drag({1200, 560}, -1100);
  const float end = Eye().x;
  EXPECT_LT(end, Object::Find("Dolly/Right")->Position().x - 1);
  Drag({1200, 560}, -1100);
  EXPECT_NEAR(Eye().x, end, 0.01f);
}

TEST_F(HubTest, ADragGoesAsFarInALargerWindowAndFromAnotherPlace) {
  const auto tenth = [this] {
    const float before = Eye().x;
    Drag({640, 100}, static_cast<float>(Graphics::Width()) / -10);
    return Eye().x - before;
  };
  const float way = tenth();
  EXPECT_GT(way, 2);
  EXPECT_NEAR(tenth(), way, 0.1f) << "before a room";
  Graphics::SetSize(2560, 1440);
  EXPECT_NEAR(tenth(), way, 0.1f);
}

TEST_F(HubTest, AnUprightWindowHasRoomForTheShipAndForBothEnds) {
  Graphics::SetSize(405, 720);
  Pass(0.1f);
  const auto isInReach = [](const char* room) {
    return Screen::Obstacle(Hub()->GetRoom(room)->Owner()).empty();
  };
  EXPECT_TRUE(isInReach("CampaignRoom"));
  for (int32_t i = 0; i < 2; ++i) Drag({380, 100}, -360);
  EXPECT_TRUE(isInReach("SurvivalModeRoom") && isInReach("CharacterEventsRoom"));
  for (int32_t i = 0; i < 4; ++i) Drag({20, 100}, 360);
  EXPECT_TRUE(isInReach("MapTerminalRoom"));
  TapWhatSays("The signpost");
  EXPECT_TRUE(Until([] { return World::FindFirst<EventSelectionMenuUIController>() != nullptr; }));
}

TEST_F(HubTest, ANamePlateIsAWayIntoItsRoom) {
  TapWhatSays("The lucky wheel");
  ASSERT_TRUE(Until([] { return IsAtRest() && Hub()->GetActiveRoom(); }));
  EXPECT_EQ(Hub()->GetActiveRoomName(), "Wheel");
}

TEST_F(HubTest, ArrowsLeadToWhatLiesBeyondTheEdgesUntilThePlayerDragsTheViewHimself) {
  const auto isInReach = [](const char* room) {
    return Screen::Obstacle(Hub()->GetRoom(room)->Owner()).empty();
  };
  const auto follow = [this](const char* arrow) {
    Tap(arrow);
    Pass(2);
  };
  EXPECT_FALSE(isInReach("MapTerminalRoom") || isInReach("SurvivalModeRoom"));
  const Vec2 left = Reach("ToLeft/Arrow");
  for (int i = 0; i < 3; ++i) {
    Input::Tap(left);
    Pass(0.6f);
  }
  Pass(2);
  EXPECT_TRUE(IsInHub() && isInReach("MapTerminalRoom")) << "the signpost behind it was not meant";
  EXPECT_TRUE(Screen::Named("ToLeft/Arrow").empty());
  follow("ToRight/Arrow");
  EXPECT_TRUE(isInReach("DailySpinRoom")) << "home lies on the way";
  follow("ToRight/Arrow");
  EXPECT_TRUE(isInReach("SurvivalModeRoom"));
  CoverAndComeBack();
  Reach("ToLeft/Arrow");
  for (int i = 0; i < 2; ++i) Drag({180, 420}, 1000);
  EXPECT_TRUE(isInReach("MapTerminalRoom"));
  CoverAndComeBack();
  EXPECT_TRUE(Screen::Named("Edges/Arrow").empty());

  const auto push = [this](PadButton button) {
    Input::Add({InputEvent::Kind::PadDown, static_cast<int32_t>(button)});
    Pass(0.1f);
    Input::Add({InputEvent::Kind::PadUp, static_cast<int32_t>(button)});
    Pass(0.1f);
  };
  for (int i = 0; i < 12 && !isInReach("SurvivalModeRoom"); ++i) {
    push(PadButton::Right);
    if (Touch::Selected() && Touch::Selected()->GetInParents<SkyholmEdgeArrow>()) push(PadButton::A);
    Pass(2);
  }
  EXPECT_TRUE(isInReach("SurvivalModeRoom")) << "a gamepad cannot drag";
}

TEST_F(HubTest, AWindowMadeWiderMakesRoomForRoundCorners) {
  const auto place = [] { return Screen::Named("Row/Heroes").front()->Parent()->LocalPosition().x; };
  EXPECT_EQ(place(), 0);
  Graphics::SetSize(1600, 720);
  Pass(0.1f);
  EXPECT_EQ(place(), 40);
  Graphics::SetSize(1280, 720);
  Pass(0.1f);
  EXPECT_EQ(place(), 0);
}

TEST_F(HubTest, ARoomFollowsAWindowThatIsMadeNarrowWhileItIsOpen) {
  const auto open = [this](const std::string& way) {
    way == "wheel" ? TapOnRoom("DailySpinRoom") : Tap("Row/Heroes");
    if (way == "hero") Tap("View/Heroes/ashka");
    Pass(0.5f);
    return Camera::Main()->fieldOfView;
  };
  for (const char* way : {"wheel", "hero"}) {
    const float wide = open(way);
    Graphics::SetSize(405, 720);
    Pass(0.5f);
    EXPECT_GT(Camera::Main()->fieldOfView, wide + 5) << way;
    Graphics::SetSize(1280, 720);
    Pass(0.5f);
    EXPECT_NEAR(Camera::Main()->fieldOfView, wide, 0.01f) << way;
    GoHome();
  }
}

TEST_F(HubTest, TheSignpostStandsBesideTheArenaAndNotBeforeIt) {
  Drag({300, 560}, 900);
  const Object& gate = Hub()->GetRoom("MapTerminalRoom")->Owner();
  const Ref<Object> foot = Object::Create("Foot");
  foot->SetPosition(gate.ToWorld({0, 0.8f, -1}));
  EXPECT_EQ(UICamera::MeetAny(Screen::PixelOf(*foot)).object, &gate);
}

TEST_F(HubTest, ALessonMakesRoomForEveryPopupInLine) {
  const auto point = [] {
    UIHighlightController::PointAt(*Screen::Named("Row/Heroes").front(), "", UILayerEnums::FTUEHighlightLayer,
                                   {});
  };
  const auto isPointing = [] { return World::FindFirst<UIHighlightController>() != nullptr; };
  Helpers::QueueBasicPopup("First", "", "", point);
  Helpers::QueueBasicPopup("Second", "");
  Pass(1);
  Back();
  Pass(1);
  EXPECT_TRUE(Says("Second"));
  EXPECT_FALSE(isPointing());
  Back();
  EXPECT_TRUE(Until(isPointing));
}

struct SomeLevelsUpTest : HubTest {
  SomeLevelsUpTest() : HubTest("new", R"({"Level": 7})") {}
};

TEST_F(SomeLevelsUpTest, ARoomOpensOnlyForWhoIsReady) {
  TapOnRoom("LegendaryEventsRoom");
  ASSERT_TRUE(Says("The hall of legends opens at level 11. The price: 2,000 gold."));
  Back();
  EXPECT_FALSE(LabelThatSays("The hall of legends"));

  Drag({1200, 560}, -1100);
  EXPECT_EQ(World::FindAll<SkyholmRoomLockUIHub>().size(), 3u);
  const Ref<SkyholmRoom> fair = Hub()->GetRoom("CharacterEventsRoom");
  EXPECT_FALSE(fair->Owner().GetInTree<SkyholmEventTimerUIHub>());
  TapOnRoom("CharacterEventsRoom");
  ASSERT_TRUE(Until([&] { return fair->Owner().GetInTree<VFXBase>() != nullptr; }));
  EXPECT_TRUE(fair->IsActivated());
  EXPECT_FALSE(Hub()->GetActiveRoom()) << "the first tap only opens it";
  EXPECT_EQ(World::FindAll<SkyholmRoomLockUIHub>().size(), 2u);
  EXPECT_NE(fair->Owner().GetInTree<SkyholmEventTimerUIHub>()->Label->Text(), "");
  TapOnRoom("DailySpinRoom");
  ASSERT_TRUE(Until([] { return IsAtRest() && Hub()->GetActiveRoom(); }));
  EXPECT_FALSE(fair->Owner().GetInTree<SkyholmEventTimerUIHub>()) << "in another room's background";
  Back();
  ASSERT_TRUE(Until(IsInHub));
  EXPECT_TRUE(Until([&] { return !fair->Owner().GetInTree<VFXBase>(true); }));

  // If a room has a price, reaching its level is not enough.
  Profile& player = App().GetProfile();
  player.ProfileData().Level = 11;
  const Ref<SkyholmRoom> hall = Hub()->GetRoom("LegendaryEventsRoom");
  const Currency price = hall->CostRequirement().value().at(0);
  player.ProfileData().SetCurrency(price.Type, price.Value);
  EXPECT_EQ(hall->PlayerMeetsRoomRequirements(), SkyholmRoom::RequirementState::Met);
  Hub()->CreateRoomLabels();
  EXPECT_TRUE(Reads("2K")) << "a tap on the open lock pays";
  EXPECT_TRUE(Reads("The company")) << "names that are made anew must not flash";
  player.ProfileData().SetCurrency(price.Type, price.Value - 1);
  EXPECT_EQ(hall->PlayerMeetsRoomRequirements(), SkyholmRoom::RequirementState::Unmet);
}

TEST_F(HubTest, ARoomMayBeAnnouncedBeforeAnythingOpensIt) {
  const Template announced(
      Layout::Read(Json::Parser::Parse(R"({"children": [{"name": "PickNode"}], "components": [
      {"class": "SpecialEventSkyholmRoom", "roomName": "Harbour", "roomLabelLocKey": "tf_okay"}]})"),
                   "test"));
  SkyholmRoom& room = *Object::Copy(announced.Root())->Get<SkyholmRoom>();
  room.Setup(App(), World::FindFirst<CharacterSpawner>());
  const size_t names = World::FindAll<SkyholmLabelUIHub>().size(),
               locks = World::FindAll<SkyholmRoomLockUIHub>().size();
  room.ShowLabel();
  EXPECT_EQ(World::FindAll<SkyholmLabelUIHub>().size(), names + 1);
  EXPECT_EQ(World::FindAll<SkyholmRoomLockUIHub>().size(), locks);
  room.OnClick();
  Pass(0.5f);
  EXPECT_TRUE(IsInHub() && !room.IsActivated());
}

// A room that takes some time to enter, and shows something afterwards.
class SlowRoom final : public SkyholmRoom {
 public:
  static void Describe(Type<SlowRoom>& type) { type.Base<SkyholmRoom>(); }
  int32_t PlayerLevelRequirement() override { return ROOM_NOT_YET_IMPLEMENTED; }
  void OnSkyholmOpenExtraAction(Action<> done) override {
    happened.push_back(IsEntered() ? "follow-up" : "too early");
    done();
  }
  Names happened;

 protected:
  Routine RoomEnterCoroutine(RoomParams) override { co_await Seconds(1); }
  void OnRoomEntered() override { happened.push_back("entered"); }
  void OnRoomExited(const Ref<SkyholmRoom>& next) override { happened.push_back(next ? "again" : "left"); }
};

TEST_F(HubTest, ComingBackIntoARoomWaitsForItAndThenLetsItSpeak) {
  SlowRoom& room = Object::Create("Slow")->Add<SlowRoom>();
  room.roomName = "SlowRoom";
  room.cameraNode = Hub()->GetRoom("HeroesRoom")->cameraNode;
  App().SwitchToState("StallState");
  ASSERT_TRUE(Until([] { return !Hub(); }));
  const auto params = std::make_shared<SkyholmStateParams>(
      RoomUIController::UIKey, std::make_shared<RoomUIController::RoomUIParam>("SlowRoom"), true);
  App().GetEventManager().OnNextEvent(
      "MapUnlockNewChapter", [&](const std::any&) { room.happened.push_back("new chapter"); }, this);
  App().SwitchToState("SkyholmState", params);
  Until([&] { return room.happened.size() == 3; });
  EXPECT_EQ(room.happened, (Names{"entered", "new chapter", "follow-up"}));
  EXPECT_EQ(Hub()->SkyholmCamera()->Mode(), CombatCamera::Key::Zoom);

  room.happened.clear();
  Hub()->SwitchToRoom("SlowRoom", {});
  Hub()->LeaveRoom();
  Pass(2);
  EXPECT_EQ(room.happened, (Names{"again", "left"})) << "what was left half way is never entered";

  SkyholmState::ReturnToSkyholmUI();
  ASSERT_TRUE(Until(IsInHub));
  EXPECT_EQ(Hub()->SkyholmCamera()->Mode(), CombatCamera::Key::Dolly);
  EXPECT_EQ(FiguresOn(Hub()->GetRoom("HeroesRoom")->Owner()).size(), 3u);
}

TEST_F(HubTest, OnlyTheLastHeroAskedForTakesAPlace) {
  CharacterSpawner& spawner = *World::FindFirst<CharacterSpawner>();
  const Ref<AmbientSpawnNode> node = &Object::Create()->Add<AmbientSpawnNode>();
  Names arrived;
  const auto spawn = [&](const std::string& id) {
    return spawner.Spawn(App().GetAssetManager(), id, id, node,
                         [&](const Ref<Object>& figure) { arrived.push_back(HeroOf(*figure)); });
  };
  spawn("pell");
  spawn("runa");
  EXPECT_FALSE(spawn("runa"));
  ASSERT_TRUE(Until(IsInHub));
  EXPECT_EQ(arrived, Names{"runa"});
  EXPECT_TRUE(spawner.Spawn(App().GetAssetManager(), "runa", "runa_legend", node)) << "with a new rank";

  spawner.Despawn(node);
  EXPECT_TRUE(spawn("runa"));
  spawner.SpawnDefault(node);
  Pass(1);
  EXPECT_EQ(node->Owner().ChildCount(), 0);
  EXPECT_EQ(arrived, Names{"runa"});
}

// The yard does this when another layout suits the team better.
TEST_F(HubTest, WhoIsStillOnTheWayTakesNobodysPlaceAfterAChangeOfPlaces) {
  CharacterSpawner& spawner = *World::FindFirst<CharacterSpawner>();
  const Ref<AmbientSpawnNode> here = &Object::Create()->Add<AmbientSpawnNode>(),
                              there = &Object::Create()->Add<AmbientSpawnNode>();
  const auto spawn = [&](const char* id, const auto& node) {
    spawner.Spawn(App().GetAssetManager(), id, id, node);
  };
  spawn("pell", here);
  spawn("ashka", here);
  spawn("odrun", there);
  spawner.TransferNodeId(there, here);
  spawner.Despawn(here);
  spawn("runa", here);
  ASSERT_TRUE(Until(IsInHub));
  EXPECT_EQ(FiguresOn(here->Owner()), Names{"runa"});
}

TEST_F(HubTest, ARewardedHeroGoesByItselfOnceAndFreesItsPlace) {
  CharacterSpawner& spawner = *World::FindFirst<CharacterSpawner>();
  const Ref<AmbientSpawnNode> node = &Object::Create()->Add<AmbientSpawnNode>();
  Ref<Object> hero;
  spawner.Spawn(App().GetAssetManager(), "runa", "runa", node,
                [&](const Ref<Object>& figure) { hero = figure; });
  ASSERT_TRUE(Until([&] { return hero != nullptr; }));
  int32_t gone = 0;
  HeroRewardDisplay display(&spawner, node, hero, [&] { ++gone; });
  display.disappearAnimation = AnimationAction::BeamOut;
  display.dismissEffect = "RoomUnlock";
  display.autodismissTimeSecs = 2;
  for (int32_t update = 1; update <= 6; ++update) {
    display.Update(spawner, 0.5f);
    Pass(0.6f);
    if (update != 4) continue;
    EXPECT_EQ(hero->Get<CharacterAnimationController>()->CurrentAction(), AnimationAction::BeamOut);
  }
  EXPECT_TRUE(display.IsVisible());
  EXPECT_TRUE(Until([&] { return !display.IsVisible(); }));
  EXPECT_FALSE(hero || spawner.NodeHasCharacter(node));
  display.DismissImmediately();
  EXPECT_EQ(gone, 1);
}

TEST_F(HubTest, TheScreenShowsNameAndProgress) {
  ProfileData& player = App().GetProfile().ProfileData();
  const HeroLevelCostData& levels = App().GetProgressionDataManager().HeroLevelCostData();
  const int64_t toLevel = levels.GetPlayerLevelData(2)->PlayerXPtoLevel;
  const struct {
    std::string name;
    int32_t level;
    int64_t xp;
    std::string shownName, percent;
  } cases[] = {{"Fourteen chars", 2, (toLevel + 1) / 2, "Fourteen chars", "50%"},
               {"Пятнадцать букв", 2, toLevel, "Пятнадцать бук...", "99%"},
               {"สมชายที่รักกิ๊ฟ", 2, toLevel, "สมชายที่รักกิ๊ฟ", "99%"},
               {"Zoë 旅", levels.HeroMaxLevel(), 0, "Zoë 旅", "Max"}};
  for (const auto& [name, level, xp, shownName, percent] : cases) {
    player.Name = name;
    player.Level = level;
    player.XP = xp;
    Pass(1.1f);
    EXPECT_EQ(Hud()->usernameLabel->Text(), shownName);
    EXPECT_EQ(Hud()->userLevelProgressPercentage->Text(), percent);
  }
  EXPECT_EQ(Hud()->userLevelProgress->Value(), 1);

  App().GetProfile().PlayerMaxLevelFlag = true;
  EXPECT_TRUE(Says("At the top"));
}

TEST_F(HubTest, TheTournamentIsCountedDownOnceItsRoomIsOpen) {
  EXPECT_TRUE(Hud()->pvpTop100Button->Owner().Active());
  EXPECT_NE(Hud()->pvpTop100TimerLabel->Text(), "");
  App().GetProfile().ProfileData().Load(Json::Value::Object({{"Level", 1}}));
  Hud()->SetButtonsVisible(true);
  EXPECT_FALSE(Hud()->pvpTop100Button->Owner().Active());
}

TEST_F(HubTest, ButtonsAndLinksAnswer) {
  App().GetURLHandler().HandleURL("vorsk://skyholm?tab=energy&room=store&room=heroes");
  EXPECT_TRUE(Until([] { return World::FindFirst<StoreHub>() != nullptr; })) << "the first room counts";
  EXPECT_TRUE(Settle());
  Back();
  ASSERT_TRUE(Until(IsInHub));

  const float middle = Eye().x;
  Drag(Reach("Row/Heroes"), 30);
  EXPECT_FALSE(Hud()) << "the finger has only slipped";
  Back();
  ASSERT_TRUE(Until(IsInHub));
  EXPECT_EQ(Eye().x, middle);
  Drag(Reach("Row/Heroes"), 200);
  EXPECT_TRUE(Hud() && Eye().x < middle - 2) << "this only moves the view";

  Hud()->OnAllianceClick();
  EXPECT_TRUE(Says("Not yet"));
  Back();
  App().GetChatConfigManager().Load(Json::Value::Object({{"ChatEnabled", false}}));
  TapWhatSays("Chat");  // the word below the disc
  EXPECT_TRUE(Says("Chat is off"));

  App().SwitchToState("EmptyState");
  EXPECT_FALSE(App().GetURLHandler().HandleURL("vorsk://skyholm?room=heroes"));
}

TEST_F(HubTest, TheBackKeyAsksOnceBeforeTheGameEnds) {
  Back();
  SkyholmUIController::ShowQuitDialog();
  ASSERT_TRUE(Says("Leave the game?"));
  SkyholmUIController::CancelQuitDialog();
  Pass(1);
  EXPECT_FALSE(LabelThatSays("Leave the game?") || World::Quitting());

  Back();
  TapWhatSays("Quit");
  EXPECT_TRUE(World::Quitting());
}

TEST(RoomParamsTest, AreReadOnlyFromWhatSpeaksOfARoom) {
  const auto read = [](const char* key) {
    return BaseSkyholmRoomParams::FromJsonObject<BaseSkyholmRoomParams>(Json::Value::Object({{key, "dawn"}}));
  };
  EXPECT_FALSE(read("uikey"));
  EXPECT_EQ(read("room_cutscene")->ToJsonObject()["room_cutscene"].Text(), "dawn");
}

TEST_F(HubTest, WhoHearsOfARoomIsShownWhereItLies) {
  for (const char* name : {"SurvivalModeRoom", "LiveEventsRoom"}) {
    const Object& room = Hub()->GetRoom(name)->Owner();
    EXPECT_NE(Screen::Obstacle(room), "");
    SkyholmState::ReturnToLookAt(name);
    Settle();
    Pass(2);
    EXPECT_EQ(Screen::Obstacle(room), "") << name;
    KeepPicture(std::string("hub-") + name);
  }
}

TEST_F(HubTest, FloatersFollowTheirPlaces) {
  const Ref<FloatersUIController> floaters = World::FindFirst<FloatersUIController>();
  Tap("Inbox");
  EXPECT_EQ(floaters->OwnPanel()->Alpha(), 0) << "a full screen hides what floats over the scene";
  Back();
  ASSERT_TRUE(Until(IsInHub));
  EXPECT_EQ(floaters->OwnPanel()->Alpha(), 1);

  const Ref<Object> place = Object::Create("Place"), flag = Object::Create("Flag"),
                    spark = Object::Create("Spark");
  const Object& eye = Camera::Main()->Owner();
  place->SetPosition(eye.Position() + eye.Forward() * 5.0f);

  const int32_t kept = floaters->BindFloaterToObject(place, flag, 10, false);
  EXPECT_NE(kept, floaters->BindFloaterToObject(place, spark, 3, true));
  EXPECT_EQ(floaters->BindFloaterToObject(nullptr, flag, 10, false), FloatersUIController::noHandle);
  problems.clear();
  Step(0.02f);
  EXPECT_NEAR(glm::length(flag->LocalPosition()), 0, 0.1f) << "in the middle of the view";

  floaters->EnableLayer(3);
  EXPECT_FALSE(flag->ActiveSelf());
  floaters->HideAll();
  EXPECT_FALSE(spark) << "what lasts a moment only does not come back";
  floaters->ShowAll();
  EXPECT_TRUE(flag->ActiveSelf());

  floaters->UnbindFloater(kept);
  const Vec3 left = flag->LocalPosition();
  place->SetPosition(place->Position() + Vec3(1, 0, 0));
  Step(0.02f);
  EXPECT_EQ(flag->LocalPosition(), left);
}

}  // namespace
