#include "game/ui/kit/icons/ItemRewardIconHub.h"

#include "engine/device/Culture.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Tweens.h"
#include "game/cellar/Files.h"
#include "game/cellar/LocalizationManager.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/HelpersTexts.h"
#include "game/common/OstrelApp.h"
#include "game/render/vfx/VFXBase.h"
#include "game/ui/framework/UIAnimationUtils.h"
#include "game/ui/kit/icons/SmartUITexture.h"
#include "game/ui/kit/rewards/WidgetEffect.h"
#include "game/ui/kit/tooltips/LongTouchTooltipInitiator.h"
#include "json/Text.h"

static const Json::Registered<ItemRewardIconHub> registered;

namespace {

using Mask = ItemRewardIconHub::DecoratorDisplayMask;

bool Has(Mask mask, Mask group) {
  return (mask & group) != Mask::NONE;
}

std::optional<int64_t> ParseCount(std::string_view text) {
  return Json::ParseInteger(text, std::numeric_limits<int64_t>::min(), std::numeric_limits<int64_t>::max());
}

std::vector<std::string_view> PartsOfRange(std::string_view text) {
  std::vector<std::string_view> parts;
  for (size_t dash; (dash = text.find('-')) != text.npos; text.remove_prefix(dash + 1)) {
    parts.push_back(text.substr(0, dash));
  }
  parts.push_back(text);
  return parts;
}

std::string Formatted(int64_t count, bool useSummary) {
  return useSummary ? Helpers::GetNumberWithAbbreviation(count)
                    : Culture::Format(count, Files::StandardNumberFormat);
}

// A count, or a range of them; any other text stays as it is.
std::string Formatted(const std::string& text, bool useSummary) {
  if (const std::optional<int64_t> count = ParseCount(text)) return Formatted(*count, useSummary);
  const std::vector<std::string_view> parts = PartsOfRange(text);
  if (parts.size() != 2) return text;
  const std::optional<int64_t> from = ParseCount(parts[0]), to = ParseCount(parts[1]);
  if (!from || !to) return text;
  const std::string least = Formatted(*from, useSummary);
  return *from == *to ? least : least + "-" + Formatted(*to, useSummary);
}

}  // namespace

void ItemRewardIconHub::Describe(Type<ItemRewardIconHub>& type) {
  type.Base<UIElement>();
  type.Field("tooltip", &ItemRewardIconHub::tooltip);
  type.Field("Icon", &ItemRewardIconHub::Icon);
  type.Field("IconSprite", &ItemRewardIconHub::IconSprite);
  type.Field("AffinitySprite", &ItemRewardIconHub::AffinitySprite);
  type.Field("BackGroundSprite", &ItemRewardIconHub::BackGroundSprite);
  type.Field("CheckSprite", &ItemRewardIconHub::CheckSprite);
  type.Field("ItemCount", &ItemRewardIconHub::ItemCount);
  type.Field("ItemNameLabel", &ItemRewardIconHub::ItemNameLabel);
  type.Field("ItemLevel", &ItemRewardIconHub::ItemLevel);
  type.Field("CountGroup", &ItemRewardIconHub::CountGroup);
  type.Field("AffinityGroup", &ItemRewardIconHub::AffinityGroup);
  type.Field("LevelGroup", &ItemRewardIconHub::LevelGroup);
  type.Field("RankStars", &ItemRewardIconHub::RankStars);
  type.Field("vfxCenter", &ItemRewardIconHub::vfxCenter);
  type.Field("vfxSortTarget", &ItemRewardIconHub::vfxSortTarget);
  type.Field("fadeInOut", &ItemRewardIconHub::fadeInOut);
  type.Operation("OnClick", &ItemRewardIconHub::OnClick);
}

// Not made in OnCreated, because an icon may be filled while its screen is still switched off.
SmartUITextureIcon& ItemRewardIconHub::SmartIcon() {
  return _smartIcon ? *_smartIcon : _smartIcon.emplace(IconSprite);
}

void ItemRewardIconHub::SetData(const LocalizationManager& loc, const Item& item) {
  _protoID = item.protoID;
  ShowPicture(item);
  ShowAffinity(item.affinity);
  if (BackGroundSprite && _protoID == "proto_currency_shardgeneric") {
    BackGroundSprite->SetSpriteName("hero_portrait_shard");
  }
  ItemName = loc.T(item.itemName);
  ItemDescription = item.itemDesc.empty() ? "" : loc.T(item.itemDesc);
  SetItemCount(item.countText, false);
  SetItemLevel(loc, item.level);
  _showShardCount = item.showShardCount;
  ApplyDecoratorMask(Mask::NONE);
  if (tooltip) OfferTooltip(item);
  Owner().Send("OnDataSet", Ref<ItemRewardIconHub>(this));
}

void ItemRewardIconHub::ShowPicture(const Item& item) {
  if (Icon) {
    Icon->onTextureLoaded = item.onTextureLoadCB;
    Icon->textureName.assign(item.textureName);
  }
  SmartIcon().onTextureLoaded = item.onTextureLoadCB;
  SmartIcon().SetSprite(item.textureName);
}

void ItemRewardIconHub::ShowAffinity(BattleWords::DamageType affinity) {
  const auto& signs = UIAnimationUtils::DamageTypeToSprite;
  if (AffinitySprite) AffinitySprite->SetSpriteName(signs.contains(affinity) ? signs.at(affinity) : "");
  const auto color = UIAnimationUtils::DamageTypeToColor.find(affinity);
  if (color == UIAnimationUtils::DamageTypeToColor.end()) return;
  if (BackGroundSprite) BackGroundSprite->SetTint(color->second);
  if (LevelGroup) LevelGroup->SetTint(color->second);
}

void ItemRewardIconHub::OfferTooltip(const Item& item) {
  const auto data =
      std::make_shared<const TooltipData>(TooltipData{.title = ItemName,
                                                      .iconID = item.protoID,
                                                      .iconType = item.type,
                                                      .characterProtoId = item.characterProtoId,
                                                      .amount = GetLongFromCountText(item.countText),
                                                      .level = item.level,
                                                      .text = {ItemDescription},
                                                      .stats = item.stats,
                                                      .progressBarTextFunction = item.progressBarTextFunc,
                                                      .progressBarValueFunction = item.progressBarValueFunc});
  tooltip->tooltipDataDelegate = [data] { return data; };
}

// --- its texts

int64_t ItemRewardIconHub::GetLongFromCountText(std::string_view countText) {
  if (const std::optional<int64_t> count = ParseCount(countText)) return *count;
  const std::vector<std::string_view> parts = PartsOfRange(countText);
  return ParseCount(parts[0] == "0" && parts.size() > 1 ? parts[1] : parts[0]).value_or(0);
}

void ItemRewardIconHub::SetItemCount(const std::string& text, bool useSummary) {
  if (ItemCount) ItemCount->SetText(Formatted(text, useSummary));
}

void ItemRewardIconHub::SetItemCount(int64_t count, bool useSummary) {
  if (ItemCount) ItemCount->SetText(Formatted(count, useSummary));
}

void ItemRewardIconHub::HideItemCount() {
  SetShown(ItemCount, false);
}

void ItemRewardIconHub::SetItemLevel(const LocalizationManager& loc, int32_t level) {
  _level = level;
  if (level < 0) return SetShown(ItemLevel, false);
  if (ItemLevel) ItemLevel->SetText(loc.T("tf_herolevel_levelbar", {{"value", std::to_string(level)}}));
}

void ItemRewardIconHub::SetItemName(const std::string& name) {
  if (ItemNameLabel) ItemNameLabel->SetText(name);
}

void ItemRewardIconHub::SetRankStarsActive(int32_t count) {
  for (int32_t i = 0; i < std::ssize(RankStars); ++i) SetShown(RankStars[i], i < count);
}

void ItemRewardIconHub::ApplyDecoratorMask(DecoratorDisplayMask mask) {
  LastAppliedMask = mask;
  SetShown(CountGroup, Has(mask, Mask::COUNT));
  SetShown(AffinityGroup, Has(mask, Mask::AFFINITY));
  SetShown(LevelGroup, Has(mask, Mask::LEVEL) && _level > 0);
}

void ItemRewardIconHub::SetDecoratorStatesByMask(DecoratorDisplayMask mask, bool state) {
  if (Has(mask, Mask::COUNT)) SetShown(CountGroup, state);
  if (Has(mask, Mask::AFFINITY)) SetShown(AffinityGroup, state);
  if (Has(mask, Mask::LEVEL)) SetShown(LevelGroup, state);
}

// --- its states

void ItemRewardIconHub::SelectItem(bool select) {
  CheckSprite->Owner().SetActive(select);
  _selected = select;
}

void ItemRewardIconHub::SetEnableState(bool enabled) {
  SmartIcon().SetDesaturatedValue(!enabled);
  for (const Ref<Picture>& picture :
       std::initializer_list<Ref<Picture>>{Icon, AffinitySprite, BackGroundSprite}) {
    if (picture) picture->SetDesaturated(!enabled);
  }
}

void ItemRewardIconHub::SetFadeInOut(bool state) {
  fadeInOut->style = state ? TweenStyle::Loop : TweenStyle::Once;
  if (state) fadeInOut->PlayForward();
}

void ItemRewardIconHub::TriggerFlashAnimation(const std::string& vfxName, const Ref<Object>& targetParent) {
  if (!vfxCenter) return;
  const auto started = [this, targetParent](VFXBase& effect) { PlaceFlash(effect, targetParent); };
  WidgetEffect::Play(vfxName, *vfxCenter, *vfxSortTarget, WidgetEffect::Position::InFront, {this, started});
}

void ItemRewardIconHub::PlaceFlash(VFXBase& effect, const Ref<Object>& targetParent) {
  _vfxFlash = &effect;
  if (targetParent) effect.Owner().SetParent(targetParent);
}
