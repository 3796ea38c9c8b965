#pragma once

#include "game/ui/framework/UIElement.h"

class Label;

// A row of a tooltip.
class TooltipContentElement : public UIElement {
 public:
  static void Describe(Type<TooltipContentElement>& type) { type.Base<UIElement>(); }

  virtual void Teardown() {}
};

class TooltipTextElement final : public TooltipContentElement {
 public:
  static void Describe(Type<TooltipTextElement>& type);

  void Setup(const std::string& text);

 private:
  Ref<Label> content;
};

class TooltipStatElement final : public TooltipContentElement {
 public:
  static void Describe(Type<TooltipStatElement>& type);

  void Setup(const std::string& name, const std::string& value);  // "+120 Health"

 private:
  Ref<Label> label;
};
