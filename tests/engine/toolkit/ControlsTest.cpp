#include "engine/base/Utf8.h"
#include "engine/input/Keyboard.h"
#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/Button.h"
#include "engine/toolkit/ButtonScale.h"
#include "engine/toolkit/DragItem.h"
#include "engine/toolkit/Grid.h"
#include "engine/toolkit/PopupList.h"
#include "engine/toolkit/ScrollBar.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/TextInput.h"
#include "engine/toolkit/TextureWidget.h"
#include "engine/toolkit/Toggle.h"
#include "tests/engine/toolkit/Fixtures.h"

namespace {

// The controls as screens use them, operated by touch and keys.
class ControlsTest : public ToolkitTest {
 protected:
  Ref<Object> Piece(const std::string& name, float x, float y = 0) {
    const Ref<Object> shown = Layout::Show("Prefabs/Pieces/" + name, screen);
    shown->ResetLocalPlace();
    shown->SetLocalPosition({x, y, 0});
    Frames(1);
    return shown;
  }
  static void Pad(InputEvent::Kind kind, PadButton button) {
    Input::Add({kind, static_cast<int32_t>(button)});
  }
  static void Push(PadButton button, int times = 1) {
    for (int i = 0; i < times; ++i) {
      Pad(InputEvent::Kind::PadDown, button);
      Pad(InputEvent::Kind::PadUp, button);
      Frames(2);
    }
  }
  static void Press(Key held, Key key) {
    Input::Add({InputEvent::Kind::KeyDown, static_cast<int32_t>(held)});
    Input::Press(key);
    Input::Add({InputEvent::Kind::KeyUp, static_cast<int32_t>(held)});
    Frames(2);
  }
  int count = 0;
};

TEST_F(ControlsTest, AButtonIsClickedWhileItAndItsColliderAreEnabled) {
  const Ref<Button> button = Piece("Button", 0)->Get<Button>();
  button->onClick.Add([&] {
    ++count;
    EXPECT_EQ(Button::current, button);
    button->Owner().Send("OnClick");  // ignored while the handlers of a click run
  });
  Tap(0, 0);
  EXPECT_EQ(count, 1);
  EXPECT_FALSE(Button::current);
  EXPECT_EQ(button->State(), ButtonState::Hover);
  button->Owner().Get<Sprite>()->SetSpriteName("panel_selected");
  button->OnHover(false);
  EXPECT_EQ(button->Owner().Get<Sprite>()->SpriteName(), "panel_selected") << "set by other code";
  button->SetIsEnabled(false);
  EXPECT_EQ(button->Owner().Get<Sprite>()->SpriteName(), "button_off");
  Tap(0, 0);
  button->Owner().Send("OnClick");
  EXPECT_EQ(count, 1);
  button->SetIsEnabled(true);
  button->SetNormalSprite("button_go");
  EXPECT_EQ(button->Owner().Get<Sprite>()->SpriteName(), "button_go");
  Tap(0, 0);
  EXPECT_EQ(count, 2);
  for (const float slip : {20.0f, 400.0f}) {  // a finger that is lifted beside the button cancels the click
    Send(InputEvent::Kind::FingerDown, 0, 0);
    Frames(1);
    Send(InputEvent::Kind::MouseMove, slip, 0);
    Send(InputEvent::Kind::FingerUp, slip, 0);
    Frames(1);
  }
  EXPECT_EQ(count, 3);
}

TEST_F(ControlsTest, AListIsThrownAsFarOnAQuickScreen) {
  std::vector<float> ways;
  for (const int rate : {60, 100}) {
    const Ref<Object> list = Piece("List", 0);
    for (int i = 0; i < 60; ++i) Layout::Show("Prefabs/Pieces/Cell", list->FindChild("View/Rows"));
    list->GetInTree<Grid>()->Reposition();
    list->GetInTree<ScrollView>()->ShowStart();
    const Object& view = list->GetInTree<ScrollView>()->Owner();
    const float before = view.LocalPosition().y, step = 600.0f / static_cast<float>(rate);
    float y = -60;
    Send(InputEvent::Kind::FingerDown, 0, y, 0);
    for (int i = 0; i < rate / 10; ++i) {
      Frames(1, 1.0f / static_cast<float>(rate));
      Send(InputEvent::Kind::FingerMove, 0, y += step, 0);
    }
    Frames(1, 1.0f / static_cast<float>(rate));
    Send(InputEvent::Kind::FingerUp, 0, y, 0);
    Frames(rate * 2, 1.0f / static_cast<float>(rate));
    ways.push_back(view.LocalPosition().y - before);
    Object::Destroy(list);
    Frames(1);
  }
  EXPECT_GT(ways[0], 80) << "further than the finger";
  EXPECT_NEAR(ways[1] / ways[0], 1, 0.1f);
}

TEST_F(ControlsTest, AGamepadMovesFromButtonToButtonAndPresses) {
  std::vector<Ref<Object>> buttons;
  for (const float x : {-300.0f, 0.0f, 300.0f}) buttons.push_back(Piece("Button", x));
  buttons[1]->Get<Button>()->SetIsEnabled(false);
  buttons[2]->Get<Button>()->onClick.Add([&] { ++count; });
  Push(PadButton::Right);
  EXPECT_EQ(Touch::Selected(), buttons[0]);
  Push(PadButton::Right);
  EXPECT_EQ(Touch::Selected(), buttons[2]) << "past the one that is off";
  EXPECT_EQ(buttons[2]->Get<Button>()->State(), ButtonState::Hover);
  Push(PadButton::A);
  EXPECT_EQ(count, 1);
  Push(PadButton::Left);
  EXPECT_EQ(Touch::Selected(), buttons[0]);
  Frames(1);
  const Ref<Object> mark = root->FindChild("Focus(Clone)");
  ASSERT_TRUE(mark);
  EXPECT_NEAR(mark->LocalPosition().x, -300, 0.1f);
  Send(InputEvent::Kind::MouseMove, 0, 200);
  Frames(1);
  EXPECT_FALSE(mark) << "the mouse needs none";
}

TEST_F(ControlsTest, AGamepadReachesEveryKindOfControlAndNothingThatIsCovered) {
  const Ref<Toggle> box = Piece("Checkbox", -300, 200)->Get<Toggle>();
  const Ref<Slider> slider = Piece("Slider", -300, 100)->Get<Slider>();
  const Ref<Object> list = Piece("List", -300, -150);
  std::vector<Ref<Object>> cells;
  for (int i = 0; i < 8; ++i)
    cells.push_back(Layout::Show("Prefabs/Pieces/Cell", list->FindChild("View/Rows")));
  list->GetInTree<Grid>()->Reposition();
  list->GetInTree<ScrollView>()->ShowStart();
  cells.back()->Get<Button>()->onClick.Add([&] { ++count; });
  Frames(2);

  Push(PadButton::Down);
  Push(PadButton::A);
  EXPECT_TRUE(box->Value());
  Push(PadButton::Down);
  Push(PadButton::Right, 3);
  EXPECT_NEAR(slider->Value(), 0.15f, 0.001f);
  Pad(InputEvent::Kind::PadDown, PadButton::Down);
  Frames(30);
  Pad(InputEvent::Kind::PadUp, PadButton::Down);
  ASSERT_EQ(Touch::Selected(), cells.back()) << "a held direction repeats, and the list follows";
  EXPECT_NEAR(list->GetInTree<ScrollBar>()->Value(), 1, 0.01f);
  Push(PadButton::A);
  EXPECT_EQ(count, 1);

  const Ref<Object> popup = Piece("Popup", 0);
  popup->Get<Panel>()->SetDepth(10);
  Frames(1);
  Push(PadButton::A);
  EXPECT_EQ(count, 1);
  EXPECT_EQ(Touch::Selected(), popup->FindChild("Frame/Close"));

  Object::Destroy(popup);
  Touch::Select(Layout::Show("Prefabs/Pieces/Cell", Piece("List", 300, -150)->FindChild("View/Rows")));
  Input::Add({InputEvent::Kind::PadAxis, static_cast<int32_t>(PadAxis::RightY), {}, 1});
  Frames(30);
  EXPECT_LT(list->GetInTree<ScrollBar>()->Value(), 0.1f) << "the right stick scrolls what has more to show";
}

TEST_F(ControlsTest, AButtonOverATextureShowsOneForEachState) {
  const Ref<Object> object = Show(R"({"components": ["BoxCollider", "TextureWidget"]})");
  TextureWidget& picture = *object->Get<TextureWidget>();
  picture.SetMainTexture(Texture::Plain("white"));
  Button& button = object->Add<Button>();
  button.pressedSprite2D = Texture::Plain("black");
  button.disabledSprite2D = Texture::Plain("gray");
  const std::pair<ButtonState, const char*> cases[] = {
      {ButtonState::Pressed, "black"}, {ButtonState::Hover, "white"}, {ButtonState::Disabled, "gray"}};
  for (const auto& [state, texture] : cases) {
    button.SetState(state, true);
    EXPECT_EQ(picture.MainTexture(), Texture::Plain(texture)) << texture;
  }
  button.SetState(ButtonState::Normal, true);
  button.OnPress(true);
  button.OnPress(false);
  Frames(3);
  EXPECT_EQ(picture.Tint(), Color()) << "a press that ends before its fade began leaves no color behind";
}

TEST_F(ControlsTest, AButtonGivesWayAndComesBackToItsOwnSize) {
  const Ref<Object> button = Piece("Button", 0);
  button->SetLocalScale(Vec3(2));
  ButtonScale& effect = button->Add<ButtonScale>();
  for (int i = 0; i < 2; ++i) {
    Send(InputEvent::Kind::FingerDown, 0, 0);
    Frames(3);
    EXPECT_FLOAT_EQ(button->LocalScale().x, i == 0 ? 1.88f : 2);
    effect.SetTweenTarget(nullptr);
    EXPECT_EQ(button->LocalScale().x, 2);
    Send(InputEvent::Kind::FingerUp, 0, 0);
    Frames(1);
  }
}

TEST_F(ControlsTest, TheKeyboardForATextConfirmsAndCancels) {
  const std::shared_ptr<Keyboard> keyboard = Keyboard::Open("a", {});
  Input::Type("bü");
  Input::Press(Key::Backspace);
  Frames(2);
  EXPECT_EQ(keyboard->Text(), "ab");
  EXPECT_FALSE(keyboard->Done());
  Input::Press(Key::Enter);
  Frames(2);
  EXPECT_TRUE(keyboard->Done());
  EXPECT_FALSE(keyboard->WasCanceled());
  const std::shared_ptr<Keyboard> second = Keyboard::Open("", {});
  Input::Press(Key::Escape);
  Frames(1);
  EXPECT_FALSE(Input::WentDown(Key::Escape)) << "the screen behind it stays";
  EXPECT_TRUE(second->Done() && second->WasCanceled());
}

TEST_F(ControlsTest, TabsTurnEachOtherOffAndOnlyTheNewOneTells) {
  std::vector<std::string> told;
  std::vector<Ref<Toggle>> tabs;
  for (int i = 0; i < 3; ++i) {
    tabs.push_back(Piece("Tab", static_cast<float>(i) * 200 - 200)->Get<Toggle>());
    tabs[i]->onChange.Add([&, i] {
      told.push_back(std::to_string(i));
      for (int other = 0; other < 3; ++other) tabs[other]->SetValue(other == i);  // as a screen would do
    });
  }
  tabs[0]->SetValue(true);
  Tap(0, 0);
  Tap(0, 0);
  EXPECT_EQ(told, std::vector<std::string>({"0", "1"}));
  EXPECT_TRUE(tabs[1]->Value() && !tabs[0]->Value());

  const Ref<Toggle> box = Piece("Checkbox", 0, 200)->Get<Toggle>();
  box->onChange.Add([&] { told.push_back(Toggle::current->Value() ? "on" : "off"); });
  box->SetValue(false);
  Tap(0, 200);
  box->SetValue(false);
  EXPECT_EQ(told, std::vector<std::string>({"0", "1", "on", "off"}));
}

TEST_F(ControlsTest, ASliderTellsOnceAtItsStartAndFollowsTheFinger) {
  const Ref<Object> object = Layout::Show("Prefabs/Pieces/Slider", screen);
  object->ResetLocalPlace();
  const Ref<Slider> slider = object->Get<Slider>();
  slider->onChange.Add([&] { ++count; });
  Frames(2);
  EXPECT_EQ(count, 1);
  slider->SetValue(100);
  EXPECT_EQ(slider->Value(), 1);
  Tap(0, 0);
  EXPECT_NEAR(slider->Value(), 0.5f, 0.01f);
  EXPECT_NEAR(slider->thumb->LocalPosition().x, 0, 2);
  slider->SetNumberOfSteps(5);
  Tap(50, 0);
  EXPECT_EQ(slider->Value(), 0.75f);
}

TEST_F(ControlsTest, ATextIsTyped) {
  const Ref<TextInput> input = Piece("Input", 0)->Get<TextInput>();
  input->SetDefaultText("Your name");
  EXPECT_EQ(input->label->Text(), "Your name");
  input->characterLimit = 6;
  std::string submitted;
  input->onChange.Add([&] { ++count; });
  input->onSubmit.Add([&] { submitted = TextInput::current->Value(); });
  Input::Type("lost");  // no field is selected
  Frames(1);
  Tap(0, 0);
  EXPECT_EQ(input->label->Text(), "");
  Input::Type("Mürx");
  Input::Press(Key::Backspace);
  Input::Press(Key::Left);
  Input::Type("e");
  Frames(6);
  EXPECT_EQ(input->Value(), "Müer");
  for (const char* letter : {"1", "2", "3", "4"}) {  // more keys than frames
    Input::Press(Key::Digit1);
    Input::Type(letter);
  }
  Frames(1);
  EXPECT_EQ(input->Value(), "Müe12r") << "no more than may be";
  Input::Press(Key::Enter);
  Frames(2);
  EXPECT_EQ(submitted, "Müe12r");
  EXPECT_FALSE(input->IsSelected());
  const int before = count;
  input->SetValue("Müe12r");
  EXPECT_EQ(count, before);
  input->label->SetText("written by others");
  Frames(2);
  EXPECT_EQ(input->label->Text(), "written by others");
  input->SetValue("");
  EXPECT_EQ(input->label->Text(), "Your name");
}

TEST_F(ControlsTest, TabLeadsToTheNextFieldThatCanBeTouched) {
  std::vector<Ref<TextInput>> fields;
  for (const float y : {200.0f, 0.0f, -200.0f}) fields.push_back(Piece("Input", 0, y)->Get<TextInput>());
  const Ref<Object> cover = Piece("Panel", 0, -200);
  cover->Add<BoxCollider>().size = {600, 100, 0};
  cover->Get<Widget>()->SetDepth(50);
  fields[0]->SetSelected(true);
  Frames(1);
  Input::Type("Kettle");
  Input::Press(Key::Tab);
  Input::Type("We boil");  // typed at once, without waiting for a frame
  Frames(4);
  Press(Key::LeftShift, Key::Tab);
  Input::Type("s");
  Input::Press(Key::Tab);
  Input::Press(Key::Tab);
  Frames(6);
  Input::Type("!");
  Input::SetClipboard(" it");
  Input::Add({InputEvent::Kind::KeyDown, static_cast<int32_t>(Key::Tab)});
  Press(Key::LeftControl, Key::V);  // all of this within one slow frame
  Frames(2);
  Input::Type(".");
  Tap(500, 300);
  EXPECT_EQ(fields[0]->Value(), "Kettles!");
  EXPECT_EQ(fields[1]->Value(), "We boil it.");
}

TEST_F(ControlsTest, AFieldThatListensTakesWhatIsMeantForNoOther) {
  const Ref<TextInput> input = Piece("Input", 0)->Get<TextInput>(),
                       other = Piece("Input", 0, 200)->Get<TextInput>();
  input->listens = true;
  std::vector<std::string> said;
  input->onSubmit.Add([&] {
    said.push_back(input->Value());
    input->SetValue("");
  });
  Frames(1);
  Input::Press(Key::Backspace);
  Input::Press(Key::Enter);
  Frames(3);
  EXPECT_FALSE(input->IsSelected()) << "these alone write nothing";
  for (const char* typed : {"\bOne", "\r", "Two", "\r", "Three"}) Input::Type(typed);
  Frames(3);
  EXPECT_EQ(said, std::vector<std::string>({"One", "Two"}));
  EXPECT_EQ(input->Value(), "Three");

  Tap(0, 200);
  Input::Type("7");
  Frames(1);
  EXPECT_EQ(other->Value(), "7");
  other->SetSelected(false);
  Input::SetClipboard("!");
  Press(Key::LeftControl, Key::V);
  EXPECT_EQ(input->Value(), "Three!");
  input->SetSelected(false);
  Piece("Button", 0)->Get<Widget>()->SetDepth(100);
  Input::Type("?");
  Frames(1);
  EXPECT_EQ(input->Value(), "Three!") << "something lies over it";
}

TEST_F(ControlsTest, APartOfATextIsMarkedCutAndPasted) {
  const Ref<TextInput> input = Piece("Input", 0)->Get<TextInput>();
  input->SetValue("späte Laterne");
  const auto placeOf = [&](size_t character) {
    return input->label->Owner().Carry(Vec3(input->label->PlaceOf(character), 0), *screen).x;
  };
  Send(InputEvent::Kind::FingerDown, placeOf(2), 0);
  Frames(1);
  Send(InputEvent::Kind::MouseMove, placeOf(9), 0);
  Send(InputEvent::Kind::FingerUp, placeOf(9), 0);
  Frames(6);
  EXPECT_EQ(input->MarkedText(), "äte La");
  Input::Tap(Pixel(placeOf(9), 0));
  Tap(placeOf(9), 0);
  Frames(2);
  EXPECT_EQ(input->MarkedText(), "Laterne") << "a double click marks a word";

  Press(Key::LeftShift, Key::Left);
  Press(Key::LeftControl, Key::X);
  EXPECT_EQ(input->Value(), "späte e");
  Input::Press(Key::Home);
  Frames(2);
  Press(Key::LeftControl, Key::V);
  EXPECT_EQ(input->Value(), "Laternspäte e");

  // Both keys are released before the next frame.
  Input::Add({InputEvent::Kind::KeyDown, static_cast<int32_t>(Key::LeftControl)});
  Frames(1);
  for (const auto& [kind, key] : {std::pair(InputEvent::Kind::KeyDown, Key::V),
                                  {InputEvent::Kind::KeyUp, Key::LeftControl},
                                  {InputEvent::Kind::KeyUp, Key::V}})
    Input::Add({kind, static_cast<int32_t>(key)});
  Frames(2);
  EXPECT_EQ(input->Value(), "LaternLaternspäte e");

  input->characterLimit = 8;
  Input::SetClipboard("風\r\nが\x01運んでいく長い道");
  Press(Key::LeftControl, Key::A);
  Press(Key::LeftControl, Key::V);
  EXPECT_EQ(input->Value(), "風 が運んでいく");

  input->password = true;
  Input::SetClipboard("harmless");
  Press(Key::LeftControl, Key::A);
  Press(Key::LeftControl, Key::C);
  EXPECT_EQ(Input::Clipboard(), "harmless");
}

TEST_F(ControlsTest, EveryScriptIsEditedLetterByLetter) {
  const struct {
    std::string first, middle, last;
    int steps;  // backspaces needed to delete the last letter
    bool fromRight;
  } cases[] = {{"q\u0303", "u", "e\u0301", 1, false},  // with combining marks
               {"س", "لا", "مَّ", 3, true},
               {"שָׁ", "לוֹ", "ם", 1, true},
               {"ที่", "นี่กิ", "น้ำ", 3, false},
               {"क्ष", "त्रि", "यो", 2, false},
               {"ស្ត្រី", "ខ្មែ", "រ", 1, false},
               {"한", "\u1112\u1161", "\u1112\u1161\u11AB", 1, false},
               {"👨‍👩‍👧", "🇩🇪", "👍🏽", 1, false},
               {"❤️", "1️⃣", "👩‍🚀", 1, false}};
  const Ref<TextInput> input = Piece("Input", 0)->Get<TextInput>();
  input->SetSelected(true);
  const auto strike = [](std::initializer_list<Key> keys) {
    for (const Key key : keys) {
      Input::Press(key);
      Frames(2);
    }
  };
  for (const auto& [first, middle, last, steps, fromRight] : cases) {
    const std::string text = first + middle + last;
    SCOPED_TRACE(text);
    input->SetValue("");
    Input::Type(text);
    strike({Key::Home});
    Press(Key::LeftShift, fromRight ? Key::Left : Key::Right);
    EXPECT_EQ(input->MarkedText(), first) << "as the arrow points";
    strike({Key::Home, Key::Delete});
    EXPECT_EQ(input->Value(), middle + last);
    strike({Key::End});
    for (int i = 0; i < steps; ++i) {
      EXPECT_NE(input->Value(), middle);
      strike({Key::Backspace});
    }
    EXPECT_EQ(input->Value(), middle);
    input->characterLimit = static_cast<int32_t>(DecodeUtf8(text).size()) - 1;
    Input::SetClipboard(text);
    Press(Key::LeftControl, Key::A);
    Press(Key::LeftControl, Key::V);
    EXPECT_EQ(input->Value(), first + middle) << "nothing is cut in two";
    input->characterLimit = 0;
  }
}

TEST_F(ControlsTest, ALongLineMovesWithTheCaret) {
  const Ref<TextInput> input = Piece("Input", 0)->Get<TextInput>();
  const Ref<Label> label = input->label;
  const auto isSeen = [&](size_t place) {
    const float x = label->PlaceOf(place).x;
    return x >= label->LocalRect().x && x <= label->LocalRect().x + static_cast<float>(label->Width());
  };
  for (const std::string text : {"The first words of a line that is far longer than its field has room for",
                                 "המילים הראשונות של שורה ארוכה בהרבה ממה ש-16 שדות כאלה יכולים להכיל"}) {
    input->SetSelected(true);
    input->SetValue("");
    Input::Type(text);
    Frames(1);
    EXPECT_TRUE(isSeen(text.size()) && !isSeen(0));
    EXPECT_FALSE(label->RectsOf(text.size() - 4, text.size()).empty()) << "with the letters before it";
    EXPECT_EQ(label->ShownFontSize(), static_cast<float>(label->FontSize()));
    Input::Press(Key::Home);
    Frames(2);
    EXPECT_TRUE(isSeen(0) && !isSeen(text.size()));
    input->SetSelected(false);
    EXPECT_LT(label->ShownFontSize(), static_cast<float>(label->FontSize())) << "now all of it is shown";
  }
  input->SetSelected(true);
  input->SetValue("");
  Input::Type("A line that is longer than its field, and ends in שלום לכם");
  Frames(1);
  EXPECT_TRUE(isSeen(label->Text().size()) && isSeen(label->Text().find("שלום")))
      << "where words go both ways";
  Object::Destroy(&input->Owner());
  Input::Press(Key::Escape);
  Frames(1);
  EXPECT_TRUE(Input::WentDown(Key::Escape)) << "nobody types any more";
}

TEST_F(ControlsTest, AChoiceOpensOffersAndCloses) {
  const Ref<PopupList> choice = Piece("Choice", 0, 200)->Get<PopupList>();
  choice->items = {"one", "two", "three"};
  choice->onChange.Add([&] { ++count; });
  Tap(0, 200);
  ASSERT_TRUE(choice->IsOpen());
  const Ref<Object> second = choice->Owner().FindChild("List/Rows/two");
  const Vec3 place = second->Carry(Vec3(0), *screen);
  Tap(place.x, place.y);
  EXPECT_EQ(choice->Value(), "two");
  EXPECT_EQ(choice->label->Text(), "two");
  EXPECT_FALSE(choice->IsOpen());
  Tap(0, 200);
  EXPECT_TRUE(choice->IsOpen());
  Tap(-500, -300);
  EXPECT_FALSE(choice->IsOpen()) << "a tap elsewhere closes it";
  EXPECT_EQ(count, 1);

  choice->Owner().SetLocalPosition({0, -320, 0});
  choice->Open();
  EXPECT_GT(choice->Owner().FindChild("List/Rows/three")->Carry(Vec3(0), *screen).y, -330) << "on the screen";
}

// Remembers the object it was dropped on.
class Carried : public DragItem {
 public:
  static void Describe(Type<Carried>& type) { type.Base<DragItem>(); }
  void OnDragDropRelease(Ref<Object> surface) override {
    droppedOn = surface ? surface->Name() : "nothing";
    DragItem::OnDragDropRelease(surface);
  }
  static inline std::string droppedOn;
};
const Json::Registered<Carried> registered;

TEST_F(ControlsTest, ACopyIsDraggedOverEverythingAndDroppedOnWhatLiesBeneath) {
  const Ref<Object> list = Piece("List", -300);
  const Ref<Object> cell = Layout::Show("Prefabs/Pieces/Cell", list->FindChild("View/Rows"));
  cell->ResetLocalPlace();
  auto& item = cell->Add<Carried>();
  item.cloneOnDrag = true;
  item.restriction = DragRestriction::Horizontal;
  const Ref<Object> slot = Piece("Panel", 300);
  slot->SetName("Slot");
  slot->Add<BoxCollider>().size = {300, 300, 0};
  Frames(2);
  const Vec3 from = cell->Carry(Vec3(0), *screen);
  Send(InputEvent::Kind::FingerDown, from.x, from.y);
  Frames(1);
  Send(InputEvent::Kind::MouseMove, from.x + 50, from.y);
  Frames(1);
  const Ref<Object> copy = screen->FindChild(cell->Name());
  ASSERT_TRUE(copy);
  EXPECT_GT(copy->Get<Panel>()->Rank(), list->FindChild("View")->Get<Panel>()->Rank());
  Send(InputEvent::Kind::MouseMove, 300, 0);
  Frames(1);
  EXPECT_NEAR(copy->LocalPosition().x, 300, 60);
  Send(InputEvent::Kind::FingerUp, 300, 0);
  Frames(1);
  EXPECT_EQ(Carried::droppedOn, "Slot");
  EXPECT_FALSE(copy);
  EXPECT_TRUE(cell);

  Carried::droppedOn = "";
  Send(InputEvent::Kind::FingerDown, from.x, from.y);
  Frames(1);
  Send(InputEvent::Kind::MouseMove, from.x, from.y + 50);
  Frames(1);
  EXPECT_FALSE(screen->FindChild(cell->Name())) << "a drag the other way is the list's";
}

TEST_F(ControlsTest, WhatIsCarriedKeepsItsOwnOrderAndReturnsToItsPlace) {
  const Ref<Object> shelf = Show(R"({"components": [{"class": "Panel", "depth": 5}], "children": [
      {"name": "Item", "components": ["BoxCollider", "Widget", "DragItem"], "children": [
        {"name": "Icon", "components": [{"class": "Panel", "depth": 6}]}]}, {"name": "Other"}]})");
  const Ref<Object> item = shelf->FindChild("Item");
  const Panel& icon = *item->FindChild("Icon")->Get<Panel>();
  Frames(1);
  Send(InputEvent::Kind::FingerDown, 0, 0);
  Frames(1);
  Send(InputEvent::Kind::MouseMove, 200, 0);
  Frames(1);
  EXPECT_GT(icon.Rank(), item->Get<Panel>()->Rank());
  Send(InputEvent::Kind::FingerUp, 200, 0);
  Frames(1);
  EXPECT_EQ(&shelf->Child(0), item.Get());
  EXPECT_EQ(item->LocalPosition(), Vec3(0));
  EXPECT_EQ(icon.Depth(), 6);
}

}  // namespace
