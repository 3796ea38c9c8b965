#include "engine/objects/Object.h"

#include "engine/objects/Handlers.h"
#include "engine/objects/Layout.h"
#include "json/Parser.h"
#include "tests/engine/Fixtures.h"

namespace {

std::vector<std::string> told;

// Records which hook ran on which object.
class Teller : public Component {
 public:
  ~Teller() override { Object::Destroy(heir); }
  static void Describe(Type<Teller>& type) {
    type.Base<Component>();
    type.Field("other", &Teller::other);
    type.Field("throwIn", &Teller::throwIn);
    type.Field("handlers", &Teller::handlers);
    type.Operation("Hear", &Teller::Hear);
    type.Operation("Choose", &Teller::Choose);
  }

  void OnCreated() override { Tell("created"); }
  void OnSwitchedOn() override { Tell("on"); }
  void OnFirstFrame() override { Tell("start"); }
  void OnFrame() override { Tell("frame"); }
  void OnLateFrame() override { Tell("late"); }
  void OnSwitchedOff() override { Tell("off"); }
  void OnDestroyed() override { Tell("destroyed"); }

  void Hear(int number) { Tell("heard " + std::to_string(number)); }
  void Choose(const Ref<Teller>& teller) { Tell("chose " + teller->Owner().Name()); }

  Ref<Teller> other;
  Ref<Object> heir;
  std::string throwIn;
  Handlers handlers;

 private:
  void Tell(const std::string& what) {
    told.push_back(Owner().Name() + " " + what);
    if (what == throwIn) throw std::runtime_error(what + " went wrong");
  }
};
const Json::Registered<Teller> registered;

class ObjectTest : public WorldTest {
 protected:
  ObjectTest() { told.clear(); }
  static std::vector<std::string> Told() { return std::exchange(told, {}); }
};

using Lines = std::vector<std::string>;

TEST_F(ObjectTest, HooksRunInTheirOrder) {
  const Ref<Object> object = Object::Create("a");
  object->Add<Teller>();
  EXPECT_EQ(Told(), Lines({"a created", "a on"}));
  Frames(1);
  EXPECT_EQ(Told(), Lines({"a start", "a frame", "a late"}));

  object->SetActive(false);
  const Ref<Object> below = Object::Create("b", object);
  below->Add<Teller>();
  Frames(1);
  EXPECT_EQ(Told(), Lines({"a off"})) << "an object that was never active knows nothing yet";
  object->SetActive(true);
  EXPECT_EQ(Told(), Lines({"b created", "a on", "b on"}));

  Object::Destroy(object);
  Object::Destroy(object);
  EXPECT_EQ(Told(), Lines({"a off", "b off", "a destroyed", "b destroyed"}));
  EXPECT_FALSE(object);
  EXPECT_FALSE(below);
  EXPECT_FALSE(object == below) << "two different dead objects differ";
  Frames(1);
  EXPECT_TRUE(Told().empty());
}

TEST_F(ObjectTest, AHookThatThrowsStopsNothing) {
  const Ref<Object> first = Object::Create("a");
  first->Add<Teller>().throwIn = "frame";
  Object::Create("b")->Add<Teller>();
  Frames(1);
  EXPECT_EQ(Told().back(), "b late");
  ASSERT_EQ(problems.size(), 1u);
  EXPECT_NE(problems[0].find("frame went wrong"), std::string::npos);
}

TEST_F(ObjectTest, ADestroyedChildTakesNoPlaceAndAComponentCanGoAlone) {
  const Ref<Object> parent = Object::Create("parent");
  const Ref<Object> child = Object::Create("child", parent);
  const Ref<Teller> teller = &child->Add<Teller>();
  (teller->heir = Object::Create("heir"))->Add<Teller>();
  Object::Destroy(Ref<Component>(teller));
  EXPECT_FALSE(teller);
  EXPECT_TRUE(child);
  EXPECT_FALSE(child->Get<Teller>());
  Object::Destroy(child);
  EXPECT_EQ(parent->ChildCount(), 0);
  EXPECT_THROW(child->Name(), EmptyReference);
  Frames(2);  // the heir is destroyed while the teller is freed
}

TEST_F(ObjectTest, MessagesReachEveryReceiverWithItsArgument) {
  const Ref<Object> object = Object::Create("a");
  object->Add<Teller>().SetEnabled(false);
  object->Add<Teller>();
  Told();
  EXPECT_TRUE(object->Send("Hear", 3));
  EXPECT_TRUE(object->Send("Hear", Json::Value(4)));
  EXPECT_EQ(Told(), Lines({"a heard 3", "a heard 3", "a heard 4", "a heard 4"}));
  EXPECT_FALSE(object->Send("Unknown"));
  EXPECT_TRUE(problems.empty());
  object->Send("Unknown", {}, true);
  object->Send("Hear", std::string("no number"));
  EXPECT_EQ(problems.size(), 3u);
}

TEST_F(ObjectTest, PlacesSurviveReparentingBelowAFlatScale) {
  const Ref<Object> flat = Object::Create("flat");
  flat->SetLocalPlace({10, 0, 0}, FromEuler({0, 0, 90}), {2, 2, 0});
  const Ref<Object> object = Object::Create("object");
  object->SetLocalPosition({10, 4, 0});
  object->SetParent(flat);
  EXPECT_TRUE(Near(object->Position(), Vec3(10, 4, 0)));
  EXPECT_TRUE(Near(object->LocalPosition(), Vec3(2, 0, 0)));
  object->SetParent(nullptr, false);
  EXPECT_TRUE(Near(object->Position(), Vec3(2, 0, 0)));
}

constexpr const char* tabs = R"({
  "name": "Inbox",
  "components": [{"class": "Teller", "other": "Tabs/News:Teller"}],
  "children": [
    {"name": "Tabs", "children": [
      {"name": "News", "components": [
        {"class": "Teller", "handlers": [{"on": ":Teller", "do": "Choose", "with": "Tabs/News:Teller"},
                                         {"on": ":Teller", "do": "Hear", "with": 7}]}]},
      {"name": "Broken", "components": [{"class": "Teller", "other": "Nowhere:Teller", "nothing": 1}, "Missing"]}]}]
})";

TEST_F(ObjectTest, ALayoutIsReadOnceAndCopiedLive) {
  const Template layout(Layout::Read(Json::Parser::Parse(tabs), "Prefabs/Inbox"));
  EXPECT_TRUE(Told().empty()) << "no hook of a template runs";
  ASSERT_EQ(problems.size(), 3u) << testing::PrintToString(problems);
  EXPECT_NE(problems[0].find("Prefabs/Inbox, Inbox/Tabs/Broken: Teller has no field \"nothing\""),
            std::string::npos)
      << problems[0];
  EXPECT_NE(problems[1].find("there is no class \"Missing\""), std::string::npos);
  EXPECT_NE(problems[2].find("Inbox/Tabs/Broken:Teller.other"), std::string::npos);

  const Ref<Object> first = Object::Copy(layout.Root());
  const Ref<Object> second = Object::Copy(*first);
  EXPECT_EQ(first->Name(), "Inbox(Clone)");
  for (const Ref<Object>& copy : {first, second}) {
    const Ref<Teller> news = copy->Get<Teller>()->other;
    EXPECT_EQ(news->Owner().Parent()->Parent(), copy);
    Told();
    news->handlers.Run();
    EXPECT_EQ(Told(), Lines({copy->Name() + " chose News", copy->Name() + " heard 7"}));
  }
}

// Destroys its own screen and runs a whole frame, both from inside its own routine and click.
class Restarter : public Component {
 public:
  static void Describe(Type<Restarter>& type) { type.Base<Component>(); }
  void OnFirstFrame() override { Start(Click()); }
  Routine Click() {
    const std::string local = "still here, and long enough to lie on the heap";
    co_await NextFrame();
    const Ref<Object> screen = Owner().Parent();
    Object::Destroy(screen);
    World::Frame(0.1f);
    told.push_back(local);
    co_await NextFrame();
    told.push_back("never");
  }
};

TEST_F(ObjectTest, APopUpMayEndItsScreenAndRunAFrameInsideItself) {
  const Ref<Object> screen = Object::Create("screen");
  Object::Create("popup", screen)->Add<Restarter>();
  Frames(4);
  EXPECT_FALSE(screen);
  EXPECT_EQ(Told(), Lines({"still here, and long enough to lie on the heap"}));
}

}  // namespace
