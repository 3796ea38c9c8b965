#pragma once

#include "game/ui/kit/tooltips/FingerCard.h"
#include "game/ui/kit/tooltips/TooltipData.h"

class Label;
class ProgressBar;
class Table;
class TooltipContentElement;
class TooltipStatElement;
class TooltipTextElement;

// Describes an item beside the finger that holds it: icon and name, a bar, texts and stats.
class TooltipHub : public FingerCard {
 public:
  static constexpr std::string_view UIKey = "tooltip";
  static constexpr std::string_view AbilityTooltip = "Ability";
  static constexpr std::string_view AscensionPointTooltip = "AscensionPoints";
  static void Describe(Type<TooltipHub>& type);

  virtual void Setup(Vec3 tapPosition, const TooltipData& data, Action<> onClose);
  virtual void Teardown();
  virtual void Close() { _onClose(); }  // the code that opened it removes it

  // These change an open tooltip. They ignore rows that do not exist.
  void SetTextContent(int32_t index, const std::string& text);
  void SetStatContent(int32_t index, const TooltipData::Stat& stat);
  void SetCurrencyCount(int64_t count);

  Ref<Widget> MainWidget() const { return mainWidget; }
  void OnClickOutSideDialog();

  void OnCreated() override;

 protected:
  Ref<Widget> topLevelContainer;

 private:
  void AddIcon(const TooltipData& data);
  Ref<Object> CopyIcon(const Object& iconTemplate);
  Ref<Object> MakeIcon(const TooltipData& data);
  void AddProgressBar(const TooltipData& data);
  template <class Row>
  Row& AddRow(const Row& rowTemplate);
  template <class Row>
  Ref<Row> RowAt(int32_t index) const;
  void LayOut();
  void RepositionTooltip();

  Ref<Widget> iconPlaceholder, mainWidget;
  Ref<Label> title;
  Ref<Table> contentContainer;
  Ref<TooltipTextElement> textTemplate;
  Ref<TooltipStatElement> statTemplate;
  Ref<ProgressBar> progressBarTemplate;

  Ref<Object> _icon, _progressBar;
  std::vector<Ref<TooltipContentElement>> _contentElements;  // the texts, then the stats
  int32_t _textElements = 0;
  Action<> _onClose;
  Vec2 _tap = Vec2(0);
  int32_t _originalIconHeight = 0;
};
