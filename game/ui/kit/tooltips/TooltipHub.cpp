#include "game/ui/kit/tooltips/TooltipHub.h"

#include <ranges>

#include "engine/toolkit/Grid.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/UIRoot.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/data/records/CurrencyPrototype.h"
#include "game/data/records/GearPrototype.h"
#include "game/data/records/MaterialPrototype.h"
#include "game/data/records/ShardPrototype.h"
#include "game/data/records/XPItemPrototype.h"
#include "game/profile/Profile.h"
#include "game/ui/kit/cards/AbilityIconHub.h"
#include "game/ui/kit/currency/CurrencyAnimationController.h"
#include "game/ui/kit/icons/HelpersIcons.h"
#include "game/ui/kit/tooltips/LongTouchTooltipInitiator.h"
#include "game/ui/kit/tooltips/TooltipElements.h"

static const Json::Registered<TooltipHub> registered;

namespace {

constexpr Helpers::ElementFragmentSize iconSize = Helpers::ElementFragmentSize::_95;

// Null if the kind has no icon, or the id does not exist.
Ref<ItemRewardIconHub> MakeItemIcon(const TooltipData& data, const Ref<Component>& place) {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (!app) return nullptr;
  const ProtoDBManager& protoDB = app->GetProtoDB();
  const auto idIf = [&data](std::string_view kind) { return data.iconType == kind ? data.iconID : ""; };

  if (const auto currency = protoDB.GetPrototype<CurrencyPrototype>(idIf("Currency"))) {
    return Helpers::CreateCurrencyItemUIElement(*app, place, *currency, data.amount, iconSize);
  }
  if (const auto shard = protoDB.GetPrototype<ShardPrototype>(idIf("Shard"))) {
    return Helpers::CreateShardItemUIElement(*app, place, *shard, data.amount, iconSize);
  }
  if (const auto item = protoDB.GetPrototype<XPItemPrototype>(idIf("XPItem"))) {
    return Helpers::CreateXPItemUIElement(*app, place, *item, data.amount, iconSize, false);
  }
  if (const auto gear = protoDB.GetPrototype<GearPrototype>(idIf("GearFragment"))) {
    return Helpers::CreateGearItemUIElement(*app, place, *gear, data.characterProtoId, data.amount,
                                            data.level, iconSize);
  }
  if (const auto material = protoDB.GetPrototype<MaterialPrototype>(idIf("Material"))) {
    const RankedInventory& owned = app->GetProfile().InventoryManager().GearMaterials;
    const int64_t count = data.amount != 0 ? data.amount : owned.GetItemCountForRank(data.iconID, data.level);
    return Helpers::CreateMaterialItemUIElement(*app, place, *material, count, data.level, iconSize, false);
  }
  if (const auto hero = protoDB.GetPrototype<CharacterPrototype>(idIf("AscensionPoints"))) {
    return Helpers::CreateAscensionPointItemUIElement(*app, place, *hero, data.amount, iconSize);
  }
  return nullptr;
}

}  // namespace

void TooltipHub::Describe(Type<TooltipHub>& type) {
  type.Base<FingerCard>();
  type.Field("iconPlaceholder", &TooltipHub::iconPlaceholder);
  type.Field("title", &TooltipHub::title);
  type.Field("mainWidget", &TooltipHub::mainWidget);
  type.Field("contentContainer", &TooltipHub::contentContainer);
  type.Field("textTemplate", &TooltipHub::textTemplate);
  type.Field("statTemplate", &TooltipHub::statTemplate);
  type.Field("progressBarTemplate", &TooltipHub::progressBarTemplate);
  type.Field("topLevelContainer", &TooltipHub::topLevelContainer);
  type.Operation("OnClickOutSideDialog", &TooltipHub::OnClickOutSideDialog);
}

void TooltipHub::OnCreated() {
  _originalIconHeight = iconPlaceholder->Height();
  textTemplate->Owner().SetActive(false);
  statTemplate->Owner().SetActive(false);
}

void TooltipHub::Setup(Vec3 tapPosition, const TooltipData& data, Action<> onClose) {
  _tap = tapPosition;
  _onClose = std::move(onClose);
  Teardown();

  AddIcon(data);
  if (data.progressBarTextFunction) AddProgressBar(data);
  title->SetText(data.title);
  for (const std::string& text : data.text) {
    if (!text.empty()) AddRow(*textTemplate).Setup(text);
  }
  _textElements = static_cast<int32_t>(_contentElements.size());
  for (const TooltipData::Stat& stat : data.stats) AddRow(*statTemplate).Setup(stat.name, stat.value);
  LayOut();
}

void TooltipHub::Teardown() {
  for (const Ref<TooltipContentElement>& row : std::exchange(_contentElements, {})) {
    row->Teardown();
    Object::Destroy(&row->Owner());
  }
  _textElements = 0;
  Object::Destroy(_icon);
  Object::Destroy(_progressBar);
}

void TooltipHub::OnClickOutSideDialog() {
  const Ref<OstrelApp> app = OstrelApp::Instance();
  if (app && app->GetGlobalConfig().allowClickOutSideTooltipToClose) Close();
}

// --- the icon

void TooltipHub::AddIcon(const TooltipData& data) {
  iconPlaceholder->Owner().SetActive(true);
  _icon = data.iconTemplate ? CopyIcon(*data.iconTemplate) : MakeIcon(data);
  iconPlaceholder->Owner().SetActive(_icon != nullptr);  // without an icon, the title moves up into its place
}

Ref<Object> TooltipHub::CopyIcon(const Object& iconTemplate) {
  Object& place = iconPlaceholder->Owner();
  const Ref<Object> icon = Object::Copy(iconTemplate, &place);
  icon->ResetLocalPlace();
  if (const Ref<Widget> widget = icon->Get<Widget>()) {
    widget->SetAnchors(nullptr);
    const float growth = static_cast<float>(widget->Height() - iconPlaceholder->Height());
    place.SetLocalPosition(place.LocalPosition() - Vec3(0, growth * 0.5f, 0));
    iconPlaceholder->SetHeight(widget->Height());
  }
  if (const Ref<CurrencyAnimationController> counter = icon->Get<CurrencyAnimationController>())
    counter->SetAlpha(1);
  const int32_t depth = FrameworkUIHelpers::GetWidgetDepth(place);
  UILayer::OffsetDepth(*icon, depth + 1, depth + 1000);
  return icon;
}

Ref<Object> TooltipHub::MakeIcon(const TooltipData& data) {
  if (data.iconType == "Ability") {
    const Ref<Object> icon =
        Helpers::AddItemUItoComponent(iconPlaceholder, data.iconType, data.iconID, iconSize, false);
    if (icon) icon->Get<AbilityIconHub>()->SetData(data.iconID);
    return icon;
  }
  const Ref<ItemRewardIconHub> icon = MakeItemIcon(data, iconPlaceholder);
  if (!icon) return nullptr;
  if (icon->tooltip) icon->tooltip->tooltipDataDelegate = nullptr;  // a tooltip does not open another one
  return &icon->Owner();
}

// --- rows

void TooltipHub::AddProgressBar(const TooltipData& data) {
  _progressBar = Object::Copy(progressBarTemplate->Owner(), &contentContainer->Owner());
  _progressBar->SetActive(true);
  _progressBar->Get<ProgressBar>()->SetValue(data.progressBarValueFunction());
  _progressBar->GetInTree<Label>()->SetText(data.progressBarTextFunction());
}

template <class Row>
Row& TooltipHub::AddRow(const Row& rowTemplate) {
  const Ref<Object> copy = Object::Copy(rowTemplate.Owner(), &contentContainer->Owner());
  copy->SetActive(true);
  const Ref<Row> row = copy->Get<Row>();
  _contentElements.push_back(row);
  return *row;
}

template <class Row>
Ref<Row> TooltipHub::RowAt(int32_t index) const {
  return index >= 0 && index < std::ssize(_contentElements) ? As<Row>(_contentElements[index]) : nullptr;
}

void TooltipHub::SetTextContent(int32_t index, const std::string& text) {
  const Ref<TooltipTextElement> row = RowAt<TooltipTextElement>(index);
  if (!row) return;
  row->Setup(text);
  LayOut();
}

void TooltipHub::SetStatContent(int32_t index, const TooltipData::Stat& stat) {
  const Ref<TooltipStatElement> row = RowAt<TooltipStatElement>(_textElements + index);
  if (!row) return;
  row->Setup(stat.name, stat.value);
  LayOut();
}

void TooltipHub::SetCurrencyCount(int64_t count) {
  const Ref<ItemRewardIconHub> icon = _icon ? _icon->Get<ItemRewardIconHub>() : nullptr;
  if (!icon) return;
  icon->SetItemCount(count, false);
  LayOut();
}

// --- its place

// Lays out the tables from the inside out. The outermost one contains everything visible.
void TooltipHub::LayOut() {
  const std::vector<Ref<Table>> tables = topLevelContainer->Owner().GetAllInTree<Table>();
  for (const Ref<Table>& table : tables | std::views::reverse) table->Reposition();
  Object& body = tables.at(0)->Owner();
  body.SetLocalPosition(Vec3(0));
  mainWidget->UpdateAnchors();
  RepositionTooltip();
  UIRoot::KeepOnScreen(body, *mainWidget, 8);  // a long tooltip may exceed the limits of the layout
  mainWidget->UpdateAnchors();
}

void TooltipHub::RepositionTooltip() {
  const Vec2 topLeft = TopLeftLimit(), bottomRight = BottomRightLimit();
  const float growth = static_cast<float>(std::max(0, iconPlaceholder->Height() - _originalIconHeight)) *
                       iconPlaceholder->Owner().WorldScale().y;
  const float y = Within(_tap.y, bottomRight.y + growth, topLeft.y);
  const float x = _tap.x > 0 ? Within(_tap.x, topLeft.x, _tap.x - SideStep())
                             : Within(_tap.x, _tap.x + SideStep(), bottomRight.x);
  topLevelContainer->Owner().SetPosition({x, y, 0});
}
