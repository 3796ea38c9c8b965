#include "engine/objects/Layout.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Panel.h"
#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/Tweens.h"
#include "engine/toolkit/UICamera.h"
#include "game/cellar/OptionsManager.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/UISoundManager.h"
#include "game/ui/framework/popups/GenericConfirmController.h"
#include "game/ui/kit/highlights/UIHighlightController.h"
#include "game/ui/kit/icons/ItemRewardIconHub.h"
#include "game/ui/kit/styles/FancyFontMapper.h"
#include "game/ui/kit/tooltips/InspectTooltipHub.h"
#include "game/ui/kit/tooltips/LongTouchTooltipInitiator.h"
#include "game/ui/kit/tooltips/TooltipHub.h"
#include "game/ui/kit/tweens/UIPlayTweenOnEvent.h"
#include "game/ui/kit/widgets/HoldButtonElement.h"
#include "game/ui/kit/widgets/TextScrollUIController.h"
#include "game/ui/kit/widgets/TimerUI.h"
#include "game/ui/kit/widgets/UI3DObject.h"
#include "game/ui/kit/widgets/UIButton.h"
#include "json/Parser.h"
#include "tests/game/ui/PlayerUIFixture.h"

namespace {

using Kind = InputEvent::Kind;

// Widgets that need the running game, operated by touch. The origin is the middle of the screen.
class KitInGameTest : public PlayerUITest, public IEventListener {
 protected:
  KitInGameTest() {
    Touch::Reset();
    Graphics::SetSize(1280, 720);
  }
  ~KitInGameTest() override { Touch::Reset(); }

  static Ref<Object> ScreensRoot() { return UI().GetOrCreateUIRootNode(); }
  static Ref<Object> Show(const std::string& layout) {
    return Object::Copy(*Layout::Read(Json::Parser::Parse(layout), "Test"), ScreensRoot());
  }
  static Vec2 PlaceOf(const Object& object) { return object.Carry(Vec3(0), *ScreensRoot()); }
  static std::vector<std::string> TextsOf(const Object& object) {
    std::vector<std::string> texts;
    for (const Ref<Label>& label : object.GetAllInTree<Label>()) texts.push_back(label->Text());
    return texts;
  }
  void Finger(Kind kind, Vec2 place, float thenWait = 0.05f) {
    Input::Add({kind, 1, place + Vec2(640, 360)});
    Wait(thenWait);
  }
  void Tap(Vec2 place) {
    Finger(Kind::FingerDown, place);
    Finger(Kind::FingerUp, place);
  }

  bool HandleEvent(const IEvent& event) override {
    const std::string* text = std::any_cast<std::string>(&event.GetData());
    heard += (text ? *text : event.GetName()) + " ";
    return false;
  }
  std::string heard;
};

class TooltipTest : public KitInGameTest {
 protected:
  void SetUp() override {
    KitInGameTest::SetUp();
    item = Show(R"({"layer": "UI", "components": ["Panel", "BoxCollider", "Widget", "HoldButtonElement",
                                                  "LongTouchTooltipInitiator"]})");
    initiator = item->Get<LongTouchTooltipInitiator>();
    initiator->tooltipDataDelegate = [this] { return data; };
    App().GetEventManager().AddListener(this, LongTouchTooltipInitiator::TooltipOpenedEventName);
    App().GetEventManager().AddListener(this, LongTouchTooltipInitiator::TooltipClosedEventName);
  }
  Ref<TooltipHub> HoldAt(Vec2 place) {
    item->SetLocalPosition(Vec3(place, 0));
    Finger(Kind::FingerDown, place, 0.9f);
    return initiator->CurrentTooltip();
  }

  std::shared_ptr<TooltipData> data = std::make_shared<TooltipData>();
  Ref<Object> item;
  Ref<LongTouchTooltipInitiator> initiator;
};

TEST_F(TooltipTest, OpensWhileHeldAndNotForAFingerThatLeft) {
  Tap({0, 0});
  EXPECT_EQ(heard, "");
  Finger(Kind::FingerDown, {0, 0});
  Finger(Kind::FingerMove, {200, 0}, 1);
  EXPECT_EQ(heard, "");
  Finger(Kind::FingerUp, {200, 0});

  Finger(Kind::FingerDown, {200, 0});  // a finger that only passes over it has no effect
  for (const float x : {0.0f, -200.0f}) Finger(Kind::FingerMove, {x, 0});
  Finger(Kind::FingerUp, {-200, 0});
  const Ref<TooltipHub> tooltip = HoldAt({0, 0});
  ASSERT_TRUE(tooltip);
  EXPECT_EQ(tooltip->Owner().Get<Panel>()->Depth(), 153 * 2500);
  initiator->InitiateNow();
  tooltip->OnClickOutSideDialog();
  EXPECT_EQ(heard, "TooltipOpened ");
  Finger(Kind::FingerUp, {0, 0});
  EXPECT_FALSE(tooltip);

  App().GetGlobalConfig().allowClickOutSideTooltipToClose = true;
  initiator->InitiateNow();
  Wait(0.1f);
  Tap(PlaceOf(initiator->CurrentTooltip()->MainWidget()->Owner()));
  EXPECT_FALSE(initiator->CurrentTooltip());
  data->toolTipPrefabName = "another";
  initiator->InitiateNow();
  data->toolTipPrefabName = "tooltip";
  initiator->InitiateNow();
  Object::Destroy(item);
  EXPECT_TRUE(UI().IsLayerEmpty(UILayerEnums::TooltipLayer));
  EXPECT_EQ(heard, "TooltipOpened TooltipClosed TooltipOpened TooltipClosed TooltipOpened TooltipClosed ");
}

TEST_F(TooltipTest, StandsBesideTheFingerAndOnTheScreenHoweverLongItIs) {
  data->text.assign(12, "A row");
  for (const auto& [finger, side] :
       {std::pair(Vec2(0, 0), 1), {{1, 0}, -1}, {{600, 340}, -1}, {{-600, -340}, 1}}) {
    const Ref<TooltipHub> tooltip = HoldAt(finger);
    ASSERT_TRUE(tooltip);
    const Widget& frame = *tooltip->MainWidget();
    EXPECT_NEAR(PlaceOf(frame.Owner()).x, finger.x + static_cast<float>(side * (48 + frame.Width() / 2)),
                0.1f);
    EXPECT_GT(frame.Height(), 12 * 25);
    EXPECT_LE(std::abs(PlaceOf(frame.Owner()).y) + static_cast<float>(frame.Height()) / 2, 360);
    Finger(Kind::FingerUp, finger);
  }
}

TEST_F(TooltipTest, ShowsItsRowsAndFollowsItsDelegate) {
  *data = {.title = "Rune",
           .iconType = "Character",
           .text = {"", "Warm"},
           .stats = {{"Health", "+5"}},
           .progressBarTextFunction = [] { return "1 / 4"; },
           .progressBarValueFunction = [] { return 0.25f; }};
  const Ref<TooltipHub> tooltip = HoldAt({0, 0});
  ASSERT_TRUE(tooltip);
  EXPECT_EQ(TextsOf(tooltip->Owner()), (std::vector<std::string>{"Rune", "1 / 4", "Warm", "+5 Health"}));
  EXPECT_EQ(tooltip->Owner().GetInTree<ProgressBar>()->Value(), 0.25f);
  const int32_t height = tooltip->MainWidget()->Height();
  initiator->tooltipUpdateDelegate = [](TooltipHub& open) {
    open.SetTextContent(0, "Two\nlines");
    open.SetStatContent(0, {"Health", "+6"});
    for (const int32_t index : {-1, 1}) open.SetTextContent(index, "no"), open.SetStatContent(index, {});
  };
  Wait(0.05f);
  EXPECT_EQ(TextsOf(tooltip->Owner()),
            (std::vector<std::string>{"Rune", "1 / 4", "Two\nlines", "+6 Health"}));
  EXPECT_EQ(tooltip->MainWidget()->Height(), height + 25);
}

TEST_F(TooltipTest, MakesTheIconOfEachKindOrCopiesOne) {
  const auto open = [&](const TooltipData& shown) -> TooltipHub& {
    initiator->ForceCloseTooltip();
    *data = shown;
    initiator->InitiateNow();
    return *initiator->CurrentTooltip();
  };
  const auto iconOf = [](const TooltipHub& tooltip) {
    return tooltip.Owner().FindChild("Card/Body/Head/Icon");
  };
  const struct {
    const char *kind, *id;
    bool hasIcon;
  } cases[] = {{"Currency", "proto_currency_tempus", true},
               {"XPItem", "xpitem_songs", true},
               {"GearFragment", "gear_blade", true},
               {"AscensionPoints", "ashka", true},
               {"Ability", "attack", true},
               {"Character", "ashka", false},
               {"Currency", "unheard_of", false}};
  for (const auto& [kind, id, hasIcon] : cases) {
    EXPECT_EQ(iconOf(open({.iconID = id, .iconType = kind, .characterProtoId = "ashka"}))->Active(), hasIcon)
        << kind;
  }

  App().GetProfile().InventoryManager().GearMaterials.Items = {{"material_rune", 2, 7}};
  TooltipHub& material = open({.iconID = "material_rune", .iconType = "Material", .level = 2});
  const Ref<Label> count = material.Owner().GetInTree<ItemRewardIconHub>()->GetItemCountLabel();
  EXPECT_EQ(count->Text(), "7") << "without an amount, what the player has";
  material.SetCurrencyCount(1200);
  EXPECT_EQ(count->Text(), "1,200");

  const TooltipHub& tall = open(
      {.iconTemplate = Show(
           R"({"components": [{"class": "Widget", "size": [95, 145], "anchors": {"left": 0}}, "Panel"]})")});
  EXPECT_GT(tall.MainWidget()->Height(), 145);
  EXPECT_FALSE(iconOf(tall)->Child(0).Get<Widget>()->IsAnchored());
  EXPECT_EQ(iconOf(tall)->Child(0).Get<Panel>()->Depth(), tall.Owner().Get<Panel>()->Depth() + 1);
}

TEST_F(KitInGameTest, APlayersCardActsOrHidesAtATouchElsewhere) {
  const Ref<Object> button = Show(R"({"use": "Prefabs/Pieces/Button", "position": [500, -320, 0]})");
  const Ref<InspectTooltipHub> card =
      Show(R"({"use": "Prefabs/UI/Tooltips/PlayerCard", "active": false})")->Get<InspectTooltipHub>();
  button->Get<Button>()->onClick.Add([&] {
    card->Setup(
        "[b]Marren", "7", "chat", [&] { heard += "inspect "; }, {}, [&] { heard += "mute "; });
  });
  const auto placeOf = [&](const char* part) { return PlaceOf(*card->Owner().FindChild(part)); };
  for (const char* action : {"Card/Inspect", "Card/Block", "Card/Mute"}) {
    Tap({500, -320});
    ASSERT_TRUE(card->On()) << "the tap that opens it does not hide it";
    EXPECT_LT(glm::distance(placeOf("Card"), Vec2(500 - 144 - 24, -200)), 0.1f);
    Tap(placeOf(action));
    EXPECT_FALSE(card->On());
  }
  EXPECT_EQ(heard, "inspect mute ");
  Tap({500, -320});
  Finger(Kind::FingerDown, placeOf("Card/Name"));
  EXPECT_TRUE(card->On());
  Finger(Kind::FingerMove, {0, 0});
  EXPECT_FALSE(card->On());
}

TEST_F(KitInGameTest, AnIdThatCodePutsOnALabelIsLocalizedButNoName) {
  const std::pair<const char*, const char*> cases[] = {
      {"tf_cancel", "Cancel"}, {"tf_nope", "[tf_nope]"}, {"red_runa", "red_runa"}};
  for (const auto& [set, shown] : cases) {
    const Ref<Label> label =
        Show(R"({"components": [{"class": "Label", "text": "tf_okay"}, "LocalizedText"]})")->Get<Label>();
    label->SetText(set);
    Wait(0.05f);
    EXPECT_EQ(label->Text(), shown);
  }
}

class HighlightTest : public KitInGameTest {
 protected:
  void SetUp() override {
    KitInGameTest::SetUp();
    target = Show(
        R"({"use": "Prefabs/Pieces/Button", "position": [200, 100, 0], "components": ["UIHighlight", "HoldButtonElement"]})");
    target->Get<Button>()->onClick.Add([&] { heard += "click "; });
    params->eventManager = &App().GetEventManager();
    params->highlight = target->Get<UIHighlight>();
    params->clickCallback = [&] { heard += "callback "; };
  }
  Ref<Object> Open() {
    const Ref<Object> overlay = UI().AppendToLayer(UILayerEnums::FTUEHighlightLayer, "highlight", params);
    Wait(0.5f);
    return overlay;
  }
  void Close() { UI().DismissAllFromLayer(UILayerEnums::FTUEHighlightLayer); }

  Ref<Object> target;
  std::shared_ptr<UIHighlightControllerParams> params = std::make_shared<UIHighlightControllerParams>();
};

TEST_F(HighlightTest, OnlyTheHoleTakesTapsAndFollowsItsTarget) {
  Show(R"({"use": "Prefabs/Pieces/Button"})")->Get<Button>()->onClick.Add([&] { heard += "other "; });
  const Ref<Object> overlay = Open();
  target->SetLocalPosition({-200, 100, 0});
  target->Get<UIButton>()->isClickEnabled = false;
  Tap({0, 0});
  Tap({-200, 100});
  Wait(0.5f);
  EXPECT_EQ(heard, "") << "a locked target keeps the overlay";
  EXPECT_EQ(PlaceOf(*overlay->FindChild("Arrows/Top")).x, -200);
  target->Get<UIButton>()->isClickEnabled = true;
  Tap({-200, 100});
  Tap({-200, 100});
  EXPECT_EQ(heard, "") << "it fades first";
  Wait(0.5f);
  EXPECT_EQ(std::exchange(heard, ""), "click callback ");

  Close();
  params->highlight = nullptr;
  const Ref<Object> aimless = Open();
  EXPECT_EQ(aimless->FindChild("Hole")->Get<Widget>()->Alpha(), 0);
  EXPECT_EQ(aimless->FindChild("Arrows/Top")->Get<Widget>()->FinalAlpha(), 1);
  Tap({0, 0});
  Wait(0.5f);
  EXPECT_EQ(heard, "callback ");
}

TEST_F(HighlightTest, FollowsSomethingOfTheSceneOrIsPlacedOnce) {
  const Ref<Object> eye = Object::Create("Eye");
  eye->SetTag("MainCamera");
  eye->SetPosition({0, 0, -10});
  Camera& camera = eye->Add<Camera>();
  camera.orthographic = true;
  camera.orthographicSize = 360;
  const Ref<Object> thing = Object::Create("Thing");
  params->highlight = &thing->Add<UIHighlight>();
  params->size = {80.9f, 40};
  params->offset = {10, 0};
  for (const bool attached : {true, false}) {
    params->attachToObject = attached;
    thing->SetPosition({100, 0, 0});
    const Ref<Object> hole = Open()->FindChild("Hole");
    thing->SetPosition({300, 0, 0});
    Wait(0.05f);
    EXPECT_EQ(hole->Get<Widget>()->Width(), 80);
    EXPECT_NEAR(PlaceOf(*hole).x, attached ? 290 : 90, 0.01f);
    Close();
  }
}

TEST_F(HighlightTest, AHoldThroughTheHoleGoesOnWhenTheOverlayHasGone) {
  params->holdToDismiss = true;
  target->Get<HoldButtonElement>()->RegisterHoldCallback(
      0.3f, [&] { heard += "held ", Close(); }, [&] { heard += "released "; });
  const Ref<Object> overlay = Open();
  EXPECT_TRUE(overlay->FindChild("Arrows/HoldTop")->Active() && !overlay->FindChild("Arrows/Top")->Active());
  Finger(Kind::FingerDown, {200, 100}, 0.6f);
  EXPECT_EQ(heard, "held ");
  EXPECT_FALSE(overlay);
  Finger(Kind::FingerUp, {200, 100});
  EXPECT_TRUE(heard.starts_with("held released ")) << heard;
}

class TextScrollTest : public KitInGameTest {
 protected:
  Ref<TextScrollUIController> Play(float velocity) {
    scroll = std::make_shared<TextScroll>(TextScroll{.paragraphs = {"gallery_story_1", "", "gallery_story_4"},
                                                     .textScrollVelocity = velocity,
                                                     .lastLineStayDuration = 2});
    scroll->onCompleteCallback = [&] { heard += "complete "; };
    UI().Show("textscroll", scroll, 0, UILayerEnums::DefaultPopupLayer);
    Wait(0.2f);
    return World::FindFirst<TextScrollUIController>();
  }
  void Answer(void (GenericConfirmController::*button)()) {
    const Ref<GenericConfirmController> question = World::FindFirst<GenericConfirmController>();
    ASSERT_TRUE(question);
    (*question.*button)();
    Wait(1);
    EXPECT_FALSE(question);
  }
  void PressBack() {
    Input::Press(Key::Escape);
    Wait(0.5f);
  }
  std::shared_ptr<TextScroll> scroll;
};

TEST_F(TextScrollTest, RollsHoldsItsLastParagraphAndEndsOnce) {
  const Ref<TextScrollUIController> screen = Play(200);
  ASSERT_TRUE(screen);
  const Ref<Object> first = screen->Owner().FindChild("View/Paragraphs/A"),
                    last = screen->Owner().FindChild("View/Paragraphs/C");
  ASSERT_TRUE(first && last);
  EXPECT_EQ(first->Parent()->ChildCount(), 2);
  Wait(2);
  EXPECT_NEAR(PlaceOf(*last).y, 0, 25);
  EXPECT_EQ(last->Get<Label>()->FinalAlpha(), 1);
  EXPECT_GT(PlaceOf(*first).y, 400) << "the rest has rolled on, and out";
  EXPECT_EQ(heard, "");
  PressBack();
  Wait(2.5f);
  EXPECT_FALSE(screen);
  EXPECT_FALSE(World::FindFirst<GenericConfirmController>()) << "it asks whether to skip what is over";
  EXPECT_EQ(heard, "complete ");
  EXPECT_TRUE(scroll->paragraphs.empty());
}

TEST_F(TextScrollTest, IsSkippedByItsButtonOrAfterAQuestion) {
  Ref<TextScrollUIController> screen = Play(0);
  const Ref<Object> skip = screen->Owner().FindChild("Front/Skip");
  for (const bool skippable : {false, true}) {
    App().GetEventManager().TriggerEvent(TextScrollUIController::SetScrollSkippableStateEventName, skippable);
    EXPECT_EQ(skip->Active(), skippable);
  }
  Wait(10);
  Tap(PlaceOf(*skip));
  PressBack();
  EXPECT_FALSE(screen);
  EXPECT_FALSE(World::FindFirst<GenericConfirmController>()) << "it asks while the text fades";

  screen = Play(0);
  PressBack();
  Answer(&GenericConfirmController::HandleCancel);
  ASSERT_TRUE(screen);
  PressBack();
  Answer(&GenericConfirmController::HandleOk);
  EXPECT_FALSE(screen);

  Play(0);
  App().Relaunch();
  Wait(0.1f);
  EXPECT_EQ(heard, "complete complete ") << "nothing follows once the game restarts";
}

TEST_F(KitInGameTest, AButtonSaysWhatItsClickSoundsLike) {
  App().GetEventManager().AddListener(this, UISoundManager::PlayUISoundEventName);
  const Ref<UIButton> button = Show(R"({"use": "Prefabs/Pieces/Button"})")->Get<UIButton>();
  Wait(0.1f);
  Tap({0, 0});
  button->Owner().Add<UIButtonSound>().ClickSound = UIButtonSound::Sound::Star;
  button->singleUse = true;
  for (int i = 0; i < 2; ++i) Tap({0, 0});
  button->isClickEnabled = true;
  button->Owner().Get("BoxCollider")->SetEnabled(false);
  button->OnClick();
  Wait(0.1f);
  EXPECT_EQ(heard, "Default Star Error ");
}

TEST_F(KitInGameTest, AnEventPlaysTheTweensOfItsGroup) {
  const Ref<Object> object =
      Show(R"({"components": [{"class": "UIPlayTweenOnEvent", "tweenTarget": "Box", "eventTweenGroups": [
        {"eventName": "Open", "tweenGroup": 1, "includeChildren": true, "ifDisabledOnPlay": "EnableThenPlay"},
        {"eventName": "Shut", "tweenGroup": 1, "playDirection": "Reverse"}]}],
      "children": [{"name": "Box", "active": false, "components": [
        {"class": "TweenPosition", "enabled": false, "group": 1, "to": [10, 0, 0], "duration": 0.2},
        {"class": "TweenScale", "enabled": false, "group": 2, "to": [3, 3, 3]}], "children": [
        {"name": "Lid", "components": [{"class": "TweenPosition", "enabled": false, "group": 1, "to": [0, 5, 0], "duration": 0.6}]}]}]})");
  object->Get<UIPlayTweenOnEvent>()->eventTweenGroups[0].onFinished.Add([&] { heard += "open "; });
  const Object &box = *object->FindChild("Box"), &lid = *box.FindChild("Lid");
  const auto trigger = [&](const char* name, float seconds) {
    Wait(0.05f);
    App().GetEventManager().TriggerEvent(ObjectEvent(name));
    Wait(seconds);
  };
  trigger("Shut", 0.1f);
  EXPECT_FALSE(box.Active());
  trigger("Open", 0.05f);
  trigger("Open", 0.25f);
  EXPECT_EQ(heard, "") << "the lid still moves, however often it was asked";
  Wait(0.4f);
  EXPECT_EQ(heard, "open ");
  EXPECT_EQ(std::tuple(box.LocalPosition().x, box.LocalScale().x), std::tuple(10, 1));
  trigger("Shut", 0.7f);
  EXPECT_EQ(std::tuple(box.LocalPosition().x, lid.LocalPosition().y), std::tuple(0, 5));
}

TEST_F(KitInGameTest, OnlyTheFigureThatWasAskedForLastIsShown) {
  const Ref<Object> object =
      Show(R"({"layer": "UI", "components": [{"class": "UI3DObject", "renderTarget": "Feet:TextureWidget"}],
      "children": [{"name": "Feet", "components": ["TextureWidget"]}]})");
  UI3DObject& figure = *object->Get<UI3DObject>();
  figure.onLoaded.Add([&] { heard += figure.TargetSceneObject()->Name() + " "; });
  figure.ReloadObject("");
  EXPECT_FALSE(figure.IsLoading());
  figure.ReloadObject("runa");
  figure.ReloadObject("pell");
  ASSERT_TRUE(Until([&] { return figure.IsLoaded(); }));
  figure.ReloadObject("");
  ASSERT_TRUE(Until([&] { return figure.IsLoaded(); }));
  EXPECT_EQ(heard, "pell(Clone) pell(Clone) ");
  EXPECT_EQ(figure.TargetSceneObject()->LocalScale(), Vec3(40));
  figure.ClearObject();
  EXPECT_EQ(object->FindChild("Feet")->ChildCount(), 0);
}

TEST_F(KitInGameTest, SmallPiecesDoWhatTheGameTellsThem) {
  const Ref<Object> object = Show(R"({"components": ["Sprite", "PulsingGlowSprite",
        {"class": "UINavigationCue", "navigationPointUIKey": "input.blocker"},
        {"class": "FancyFontMapper", "DefaultFont": "Fonts/Text", "Mappings": [
          {"Language": "German", "Font": "Fonts/Text"}, {"Language": "German", "Font": "Fonts/Title"}]}],
      "children": [{"name": "Time", "components": ["Label", {"class": "TimerUI", "Timer": "Time:Label"}]}]})");
  std::vector<float> alphas;
  for (int i = 0; i < 42; ++i) Wait(0.05f), alphas.push_back(object->Get<Widget>()->Alpha());
  EXPECT_NEAR(std::ranges::min(alphas), 0.5f, 0.01f);
  EXPECT_NEAR(std::ranges::max(alphas), 1, 0.01f);
  EXPECT_EQ(UI().GetLayer(UILayerEnums::DefaultScreenLayer).Count(), 1);

  const Ref<Object> time = object->FindChild("Time");
  EXPECT_FALSE(time->Active());
  time->Get<TimerUI>()->Setup([] { return 3725; });
  Wait(0.05f);
  EXPECT_EQ(TextsOf(*time), std::vector<std::string>{"1:02:05"});

  const auto fontFor = [&](const char* language) {
    App().GetOptionsManager().SetString(OptionsManager::LocaleKey, language);
    return object->Get<FancyFontMapper>()->GetFancyFont(nullptr);
  };
  EXPECT_EQ(fontFor("French"), Resources::Load<Font>("Fonts/Text"));
  EXPECT_EQ(fontFor("German"), Resources::Load<Font>("Fonts/Title"));
  EXPECT_EQ(fontFor("French"), Resources::Load<Font>("Fonts/Title")) << "what was found once stays";

  for (const auto& [price, text] :
       {std::pair(999, "999"), {1000, "1K"}, {1500, "1.5K"}, {2'500'000, "2.5M"}, {-5000, "-5,000"}}) {
    EXPECT_EQ(FrameworkUIHelpers::LocalizePrice(App().GetLocalizationManager(), price), text);
  }
}

}  // namespace
