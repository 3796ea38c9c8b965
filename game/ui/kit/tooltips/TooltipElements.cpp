#include "game/ui/kit/tooltips/TooltipElements.h"

#include "engine/toolkit/Label.h"

static const Json::Registered<TooltipTextElement> registeredText;
static const Json::Registered<TooltipStatElement> registeredStat;

void TooltipTextElement::Describe(Type<TooltipTextElement>& type) {
  type.Base<TooltipContentElement>();
  type.Field("content", &TooltipTextElement::content);
}

void TooltipTextElement::Setup(const std::string& text) {
  content->SetText(text);
}

void TooltipStatElement::Describe(Type<TooltipStatElement>& type) {
  type.Base<TooltipContentElement>();
  type.Field("label", &TooltipStatElement::label);
}

void TooltipStatElement::Setup(const std::string& name, const std::string& value) {
  label->SetText(value + " " + name);
}
