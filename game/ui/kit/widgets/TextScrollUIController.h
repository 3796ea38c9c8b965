#pragma once

#include "game/cellar/Listening.h"
#include "game/ui/framework/UIElement.h"
#include "json/Value.h"

class Label;
class Table;
class UIButton;

// A picture behind a text scroll, and how long it is shown.
struct TextScrollBackground {
  std::string BackgroundImage;
  float DisplayTime = 0;  // seconds
  static TextScrollBackground FromJson(const Json::Value& json);
};

// A part of the story. It is shown only once, and is empty after that.
struct TextScroll {
  std::string textScrollName;
  std::vector<std::string> paragraphs;  // text ids
  std::vector<TextScrollBackground> backgrounds;
  float textScrollVelocity = 0;    // units per second
  float lastLineStayDuration = 0;  // seconds
  bool skippable = true;
  Action<> onCompleteCallback;
  bool isImmidiateTextScroll = false;

  void Setup(const Json::Value& json);
};

// Scrolls the paragraphs of a TextScroll up the screen. The last one stays for a while, then everything fades
// out and closes. The parameter is a std::shared_ptr to the TextScroll.
class TextScrollUIController final : public UIElement {
 public:
  static constexpr std::string_view UIKey = "textscroll";
  static constexpr EventName<bool> SetScrollSkippableStateEventName{"SetScrollSkippableState"};
  static void Describe(Type<TextScrollUIController>& type);

  void OnSkipPressed();
  void Skip();
  void DismissTextScroll();

  using UIElement::OnExit;
  void OnEnter(int32_t direction, const std::any& param) override;
  void OnExit(int32_t direction) override;
  void OnBack() override;

 private:
  void AddParagraph(size_t index, const std::string& text);
  void SetSkippable(bool skippable);
  void SetSkippableState();
  void StartTextScroll();
  void HoldLastParagraph();
  void OnFadedOut();
  void CleanUpTextScroll();

  Ref<Table> scrollGrid;
  Ref<UIButton> skipButton;
  Ref<Label> templateLable;

  std::shared_ptr<TextScroll> _textScroll;
  std::vector<Ref<Label>> _paragraphs;
  std::string _question;  // the pop-up that asks whether to skip the text
  bool _running = false;  // between enter and exit
  Vec3 _way = Vec3(0);    // of each of the two movements
  float _duration = 0;
  Listening _heard;
};
