#include "engine/base/Clock.h"
#include "engine/toolkit/Label.h"
#include "game/common/OstrelApp.h"
#include "game/ui/kit/floating/IFloater.h"
#include "game/ui/kit/widgets/TimerUI.h"
#include "game/ui/kit/widgets/UI3DObject.h"

// Each of these controls a widget of the gallery, as a screen would.
namespace {

// Makes a copy of a text float again and again.
class FloaterSample final : public Component, public IFloater {
 public:
  static void Describe(Type<FloaterSample>& type) {
    type.Base<Component>();
    type.Field("way", &FloaterSample::way);
    type.Field("container", &FloaterSample::container);
  }

  void OnFrame() override {
    if (_floating) return;
    container->SetActive(false);
    _floating = Object::Copy(*container, &Owner());
    _floating->SetActive(true);
    As<Animation>(_floating->Add(way + "Animation"))->Setup(this, *_floating, 1);
  }
  Ref<Label> FloatingLabel() const override { return _floating->GetInTree<Label>(); }
  void OnAnimationEnd() override { Object::Destroy(_floating); }

 private:
  std::string way;
  Ref<Object> container, _floating;
};

class TimerSample final : public Component {
 public:
  static void Describe(Type<TimerSample>& type) { type.Base<Component>(); }

  void OnCreated() override {
    if (!OstrelApp::Instance()) return;  // only the game has the texts for times
    const double end = Clock::Time() + 3 * 3600 + 20 * 60;
    Owner().Get<TimerUI>()->Setup([end] { return static_cast<int64_t>(end - Clock::Time()); });
  }
};

class FigureSample final : public Component {
 public:
  static void Describe(Type<FigureSample>& type) { type.Base<Component>(); }

  void OnFirstFrame() override {
    UI3DObject& figure = *Owner().Get<UI3DObject>();
    figure.onLoaded.Add({&figure, [&figure] { figure.SetAlpha(1); }});
    figure.ReloadObject("runa");
  }
};

const Json::Registered<FloaterSample> registeredFloater;
const Json::Registered<TimerSample> registeredTimer;
const Json::Registered<FigureSample> registeredFigure;

}  // namespace
