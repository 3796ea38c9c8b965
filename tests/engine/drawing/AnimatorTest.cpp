#include "engine/drawing/Animator.h"

#include "json/Parser.h"
#include "tests/engine/Fixtures.h"

namespace {

std::vector<std::string> heard;

class Listener : public Component {
 public:
  static void Describe(Type<Listener>& type) {
    type.Base<Component>();
    type.Operation("Action", &Listener::Action);
  }
  void Action(const std::string& text) { heard.push_back(text); }
};

class AnimatorTest : public WorldTest {
 protected:
  AnimatorTest() {
    heard.clear();
    _rise = Clip::Read(
        Json::Parser::Parse(R"({"length": 1, "tracks": {"Arm": {"position": [[0, 0, 0, 0], [1, 0, 10, 0]]}},
        "events": [[0.45, "Action", "struck"]]})"));
    _rest = Clip::Read(Json::Parser::Parse(
        R"({"length": 2, "loops": true, "tracks": {"Arm": {"position": [[0, 5, 0, 0]]}}})"));
    _controller = AnimatorController::Read(Json::Parser::Parse(
        R"({"start": "Idle", "states": {"Idle": {"clip": "rest"}, "Hit": {"clip": "rise", "then": "Idle", "unless": "IsDead", "fade": 0.2}}})"));
    _controller->Replace("rest", _rest.get());
    _controller->Replace("rise", _rise.get());

    const Ref<Object> object = Object::Create("Figure");
    object->SetActive(false);
    _arm = Object::Create("Arm", object);
    animator = &object->Add<Animator>();
    animator->controller = _controller.get();
    object->Add<Listener>();
    object->SetActive(true);
  }

  static int32_t Id(std::string_view name) { return Animator::Hash("Base Layer." + std::string(name)); }
  Vec3 Arm() const { return _arm->LocalPosition(); }

  std::unique_ptr<Clip> _rise, _rest;
  std::unique_ptr<AnimatorController> _controller;
  Ref<Object> _arm;
  Ref<Animator> animator;
};

TEST_F(AnimatorTest, AFadeNamesBothStatesAndABlowReturnsToRest) {
  EXPECT_EQ(Arm(), Vec3(5, 0, 0)) << "posed before its first frame";
  animator->CrossFade("Hit", 0.2f);
  EXPECT_EQ(animator->Current().id, Id("Idle"));
  EXPECT_EQ(animator->Next().id, Id("Hit"));
  Frames(1);
  EXPECT_NEAR(Arm().x, 2.5f, 0.01f);
  Frames(2);
  EXPECT_EQ(animator->Current().id, Id("Hit"));
  EXPECT_EQ(animator->Next().id, 0);
  EXPECT_NEAR(animator->Current().normalizedTime, 0.3f, 0.01f);

  animator->CrossFade("Hit");
  EXPECT_EQ(animator->Next().normalizedTime, 0) << "the same blow begins anew";
  Frames(15);
  EXPECT_EQ(animator->Current().id, Id("Idle"));
  EXPECT_EQ(heard, std::vector<std::string>({"struck"}));

  animator->SetBool(Animator::Hash("IsDead"), true);
  animator->Play("Hit");
  Frames(15);
  EXPECT_EQ(animator->Current().id, Id("Hit"));
  EXPECT_EQ(Arm().y, 10);
}

TEST_F(AnimatorTest, PlayActsAtOnceAndReplacedClipsFromTheNextFrame) {
  animator->Play(Id("Hit"), 0.5f);
  EXPECT_NEAR(Arm().y, 5, 0.2f);
  const std::unique_ptr<Clip> other = Clip::Load(_rest->Save());
  other->tracks[0].positions = {Vec3(0, 0, 7)};
  animator->Play("Idle");
  _controller->Replace("rest", other.get());
  EXPECT_EQ(Arm().x, 5);
  Frames(1);
  EXPECT_EQ(Arm(), Vec3(0, 0, 7));
  _controller->Replace("rest", nullptr);
  Frames(1);
  EXPECT_EQ(Arm().z, 0);
  EXPECT_THROW(Clip::Load(_rest->Save().substr(0, 30)), std::runtime_error);
}

}  // namespace
