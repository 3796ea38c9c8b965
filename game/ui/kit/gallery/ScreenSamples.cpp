#include "game/ui/kit/highlights/UIHighlightController.h"
#include "game/ui/kit/widgets/TextScrollUIController.h"

// Each of these enters the screen beside it, at its place on a page of the gallery and outside of all layers.
namespace {

class HighlightSample final : public Component {
 public:
  static void Describe(Type<HighlightSample>& type) {
    type.Base<Component>();
    type.Field("target", &HighlightSample::target);
    type.Field("style", &HighlightSample::style);
    type.Field("arrow", &HighlightSample::arrow);
    type.Field("padding", &HighlightSample::padding);
    type.Field("hold", &HighlightSample::hold);
  }

  void OnFirstFrame() override {
    const UIHighlightControllerParams params{.style = style,
                                             .padding = padding,
                                             .arrowOrientation = arrow,
                                             .holdToDismiss = hold,
                                             .highlight = target};
    Owner().Get<UIElement>()->InvokeOnEnter(1, std::make_shared<UIHighlightControllerParams>(params));
  }

 private:
  Ref<UIHighlight> target;
  UIHighlightStyle style = UIHighlightStyle::Oval;
  UIHighlightArrowOrientation arrow = UIHighlightArrowOrientation::Top;
  float padding = 0;
  bool hold = false;
};

class StorySample final : public Component {
 public:
  static void Describe(Type<StorySample>& type) {
    type.Base<Component>();
    type.Field("paragraphs", &StorySample::paragraphs);
  }

  void OnFirstFrame() override {
    const TextScroll story{.paragraphs = paragraphs, .textScrollVelocity = 30, .lastLineStayDuration = 3};
    Owner().Get<UIElement>()->InvokeOnEnter(1, std::make_shared<TextScroll>(story));
  }

 private:
  std::vector<std::string> paragraphs;
};

const Json::Registered<HighlightSample> registeredHighlight;
const Json::Registered<StorySample> registeredStory;

}  // namespace
