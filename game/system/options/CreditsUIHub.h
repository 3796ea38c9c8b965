#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Grid;
class Label;
class ScrollView;
class Widget;

// The credits: headings, and below each the names, two in a row.
class CreditsUIHub final : public PopupBehaviour {
 public:
  static constexpr std::string_view UIKey = "credits";
  static void Describe(Type<CreditsUIHub>& type);

  static void Show();

  void OnEnter(int32_t direction, const std::any& param) override;

 private:
  Ref<Object> AddRow(const Ref<Widget>& original);

  Ref<Label> title;
  Ref<Grid> creditsGrid;
  Ref<ScrollView> scrollView;
  Ref<Widget> headerTemplate, itemTemplate;
};
