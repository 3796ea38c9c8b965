#include "game/ui/kit/icons/HelpersIcons.h"

#include "engine/content/Resources.h"
#include "engine/device/Culture.h"
#include "engine/objects/Layout.h"
#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/ScrollView.h"
#include "game/cellar/Files.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/common/HelpersTexts.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/CurrencyPrototype.h"
#include "game/data/records/GearPrototype.h"
#include "game/data/records/MaterialPrototype.h"
#include "game/data/records/ShardPrototype.h"
#include "game/data/records/XPItemPrototype.h"
#include "game/data/tables/CharacterAttributeIndex.h"
#include "game/profile/HeroShards.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIAnimationUtils.h"
#include "game/ui/kit/icons/AllianceEmblemHub.h"

namespace {

using Mask = Helpers::DecoratorMask;
using Item = ItemRewardIconHub::Item;
using DamageType = BattleWords::DamageType;

constexpr const char* trophyCurrency = "proto_currency_victorypoints";
constexpr const char* experienceCurrency = "proto_currency_xp";

constexpr std::pair<std::string_view, std::string_view> layoutRoots[] = {
    {"Ability", "abilityPrefab_"},
    {"Currency", "currencyPrefab_"},
    {Files::GearFragment, "gearPrefab_"},
    {"XPItem", "xpPrefab_"},
    {"Material", "matPrefab_"},
    {"Shard", "heroShardPrefab_"},
    {"AscensionPoints", "ascensionPrefab_"}};

// Where to put an icon, and how.
struct Placing {
  const Ref<Component>& container;
  Helpers::ElementFragmentSize size;
  bool highlight;
  bool enforceUIPanel;
};

Ref<ItemRewardIconHub> AddIcon(const Placing& placing, std::string_view type, const std::string& protoID) {
  const Ref<Object> icon = Helpers::AddItemUItoComponent(placing.container, type, protoID, placing.size,
                                                         placing.highlight, placing.enforceUIPanel);
  return icon ? icon->Get<ItemRewardIconHub>() : nullptr;
}

Ref<ItemRewardIconHub> MakeIcon(const OstrelApp& app, const Placing& placing, const Item& item,
                                Mask decorations) {
  const Ref<ItemRewardIconHub> icon = AddIcon(placing, item.type, item.protoID);
  if (!icon) return nullptr;
  icon->SetData(app.GetLocalizationManager(), item);
  icon->ApplyDecoratorMask(decorations);
  return icon;
}

Mask CountIfAny(int64_t count) {
  return count > 0 ? Mask::COUNT : Mask::NONE;
}

Mask CountIfAny(const std::string& countRange) {
  return CountIfAny(ItemRewardIconHub::GetLongFromCountText(countRange));
}

// The present shards of a hero.
HeroShards ShardsOf(const std::string& heroProtoId) {
  return HeroShards::Of(heroProtoId, ShownProfile(), App().GetProfile());
}

std::string ShardProgressText(const std::string& heroProtoId) {
  const auto [held, needed] = ShardsOf(heroProtoId);
  if (needed == 0) return T("tf_max_rank_yearbook");
  return std::to_string(held) + " / " + std::to_string(needed);
}

float ShardProgressValue(const std::string& heroProtoId) {
  const auto [held, needed] = ShardsOf(heroProtoId);
  return needed > 0 ? static_cast<float>(held) / static_cast<float>(needed) : 1;
}

std::vector<TooltipData::Stat> StatsOf(const XPItemPrototype& item, const LocalizationManager& loc) {
  std::vector<TooltipData::Stat> stats = {{loc.T("tf_stats_xp"), "+" + std::to_string(item.XPValue)}};
  if (item.DamageType == DamageType::Unset) return stats;
  const auto& names = UIAnimationUtils::DamageTypeToXPBonusString;
  stats.push_back({loc.T(names.contains(item.DamageType) ? names.at(item.DamageType) : ""),
                   "+" + Culture::Format(item.DamageTypeBonus * 100, Files::StandardNumberFormat) + "%"});
  return stats;
}

DamageType AffinityOf(const MaterialPrototype& material) {
  const auto says = [&](const char* word) { return material.ProtoID.find(word) != std::string::npos; };
  if (says("mystical")) return DamageType::DamageTypeA;
  if (says("physical")) return DamageType::DamageTypeB;
  return says("energy") ? DamageType::DamageTypeC : DamageType::Unset;
}

// The record of a reward. If there is none, this logs an error.
template <class Record>
std::shared_ptr<const Record> RecordOf(const OstrelApp& app, const Reward& reward, const char* what) {
  std::shared_ptr<const Record> record = app.GetProtoDB().GetPrototype<Record>(reward.ID);
  if (!record)
    LoggingManager::LogError("Could not create " + std::string(what) + " returned on ID: " + reward.ID);
  return record;
}

template <class Record, class Name>
std::string NameOfRecord(const OstrelApp& app, const std::string& id, Name Record::*name) {
  const std::shared_ptr<const Record> record = app.GetProtoDB().GetPrototype<Record>(id);
  return record ? std::string((*record).*name) : "";
}

Ref<Object> LayoutOf(std::string_view entry) {
  const std::optional<std::string> path = Files::Find(entry);
  const Ref<Template> layout = path ? Resources::Load<Template>(*path) : nullptr;
  return layout ? &layout->Root() : nullptr;
}

}  // namespace

// --- layouts

Ref<Object> Helpers::GetDynamicPrefab(std::string_view root, ElementFragmentSize size) {
  const std::string_view digits = Json::NameOf(size).substr(1);
  return LayoutOf(std::string(root).append(digits));
}

void Helpers::LiftAboveContainer(Object& element, const Ref<Component>& container) {
  const int32_t depth = container ? FrameworkUIHelpers::GetWidgetDepth(container->Owner()) : 0;
  UILayer::OffsetDepth(element, depth + 1, depth + 1000);
}

Ref<Object> Helpers::AddItemUItoComponent(const Ref<Component>& component, std::string_view fragmentType,
                                          const std::string& fragmentID, ElementFragmentSize size,
                                          bool addHighlight, bool enforceUIPanel) {
  const auto kind =
      std::ranges::find(layoutRoots, fragmentType, &std::pair<std::string_view, std::string_view>::first);
  if (fragmentID.empty() || kind == std::end(layoutRoots)) return nullptr;
  const Ref<Object> layout = GetDynamicPrefab(kind->second, size);
  if (!layout) return nullptr;

  Object& icon =
      FrameworkUIHelpers::InstantiateUIPrefab<UIElement>(*layout, component, enforceUIPanel)->Owner();
  icon.SetName("Item: " + fragmentID);
  if (addHighlight && fragmentType != "Ability") {
    icon.VisitTree([](Object& part) {
      if (part.Name() == "IconHighlight") part.SetActive(true);
      return true;
    });
  }
  if (component) LiftAboveContainer(icon, component);
  return &icon;
}

void Helpers::AddDragable(Object& object, Vec3 size) {
  if (!object.Get<DragScrollView>()) object.Add<DragScrollView>();
  const Ref<BoxCollider> collider = object.Get<BoxCollider>();
  (collider ? *collider : object.Add<BoxCollider>()).size = size;
}

// --- one function for each kind

Ref<ItemRewardIconHub> Helpers::CreateCurrencyItemUIElement(
    const OstrelApp& app, const Ref<Component>& container, const CurrencyPrototype& currency,
    const std::string& countRange, ElementFragmentSize size, bool isFirstTimeReward, bool enforceUIPanel,
    OnTextureLoaded onTextureLoadCB, DecoratorMask mask) {
  const Item item{.type = "Currency",
                  .protoID = currency.ProtoID,
                  .textureName = currency.SpriteName,
                  .itemName = currency.DisplayName,
                  .itemDesc = currency.Description,
                  .countText = countRange,
                  .onTextureLoadCB = std::move(onTextureLoadCB)};
  return MakeIcon(app, {container, size, isFirstTimeReward, enforceUIPanel}, item,
                  CountIfAny(countRange) & mask);
}

Ref<ItemRewardIconHub> Helpers::CreateCurrencyItemUIElement(
    const OstrelApp& app, const Ref<Component>& container, const CurrencyPrototype& currency, int64_t count,
    ElementFragmentSize size, bool enforceUIPanel, OnTextureLoaded onTextureLoadCB, DecoratorMask mask) {
  return CreateCurrencyItemUIElement(app, container, currency, std::to_string(count), size, false,
                                     enforceUIPanel, std::move(onTextureLoadCB), mask);
}

Ref<ItemRewardIconHub> Helpers::CreateShardItemUIElement(
    const OstrelApp& app, const Ref<Component>& container, const ShardPrototype& shard,
    const std::string& countRange, ElementFragmentSize size, bool isFirstTimeReward, bool enforceUIPanel,
    OnTextureLoaded onTextureLoadCB, DecoratorMask mask, bool showShardCount) {
  const Placing placing{container, size, isFirstTimeReward, enforceUIPanel};
  const std::string heroId = app.GetCharacterAttributeIndex().GetCharacterProtoIDByShardID(shard.ProtoID);
  const auto hero = app.GetProtoDB().GetPrototype<CharacterPrototype>(heroId);
  if (!hero) {
    LoggingManager::LogError("Could not extract characterProto for ID " + heroId + " referenced by shard " +
                             shard.ProtoID);
    return AddIcon(placing, "Shard", shard.ProtoID);
  }
  const Item item{.type = "Shard",
                  .protoID = shard.ProtoID,
                  .textureName = GetActualShardSpriteName(shard, app.GetProfile().CharacterManager()),
                  .itemName = shard.Name,
                  .itemDesc = shard.Description,
                  .countText = countRange,
                  .affinity = hero->damageType,
                  .onTextureLoadCB = std::move(onTextureLoadCB),
                  .showShardCount = showShardCount,
                  .progressBarTextFunc = [heroId] { return ShardProgressText(heroId); },
                  .progressBarValueFunc = [heroId] { return ShardProgressValue(heroId); }};
  return MakeIcon(app, placing, item, (CountIfAny(countRange) | Mask::AFFINITY) & mask);
}

Ref<ItemRewardIconHub> Helpers::CreateShardItemUIElement(const OstrelApp& app,
                                                         const Ref<Component>& container,
                                                         const ShardPrototype& shard, int64_t count,
                                                         ElementFragmentSize size, bool enforceUIPanel,
                                                         OnTextureLoaded onTextureLoadCB, DecoratorMask mask,
                                                         bool showShardCount) {
  return CreateShardItemUIElement(app, container, shard, std::to_string(count), size, false, enforceUIPanel,
                                  std::move(onTextureLoadCB), mask, showShardCount);
}

Ref<ItemRewardIconHub> Helpers::CreateXPItemUIElement(const OstrelApp& app, const Ref<Component>& container,
                                                      const XPItemPrototype& xpItem,
                                                      const std::string& countRange, ElementFragmentSize size,
                                                      bool isFirstTimeReward, bool enforceUIPanel,
                                                      OnTextureLoaded onTextureLoadCB, DecoratorMask mask) {
  const Item item{.type = "XPItem",
                  .protoID = xpItem.ProtoID,
                  .textureName = xpItem.Icon,
                  .itemName = xpItem.Name,
                  .itemDesc = "tf_xp_function_desc",
                  .countText = countRange,
                  .level = xpItem.Rank,
                  .affinity = xpItem.DamageType,
                  .onTextureLoadCB = std::move(onTextureLoadCB),
                  .stats = StatsOf(xpItem, app.GetLocalizationManager())};
  return MakeIcon(app, {container, size, isFirstTimeReward, enforceUIPanel}, item,
                  (CountIfAny(countRange) | Mask::LEVEL) & mask);
}

Ref<ItemRewardIconHub> Helpers::CreateXPItemUIElement(const OstrelApp& app, const Ref<Component>& container,
                                                      const XPItemPrototype& xpItem, int64_t count,
                                                      ElementFragmentSize size, bool isFirstTimeReward,
                                                      bool enforceUIPanel, OnTextureLoaded onTextureLoadCB,
                                                      DecoratorMask mask) {
  return CreateXPItemUIElement(app, container, xpItem, std::to_string(count), size, isFirstTimeReward,
                               enforceUIPanel, std::move(onTextureLoadCB), mask);
}

Ref<ItemRewardIconHub> Helpers::CreateMaterialItemUIElement(
    const OstrelApp& app, const Ref<Component>& container, const MaterialPrototype& material, int64_t count,
    int32_t rank, ElementFragmentSize size, bool isFirstTimeReward, bool enforceUIPanel,
    OnTextureLoaded onTextureLoadCB, DecoratorMask mask) {
  const Item item{.type = "Material",
                  .protoID = material.ProtoID,
                  .textureName = material.Icon,
                  .itemName = material.Name,
                  .itemDesc = material.Description,
                  .countText = std::to_string(count),
                  .level = rank,
                  .affinity = AffinityOf(material),
                  .onTextureLoadCB = std::move(onTextureLoadCB)};
  return MakeIcon(app, {container, size, isFirstTimeReward, enforceUIPanel}, item,
                  (CountIfAny(count) | Mask::LEVEL) & mask);
}

Ref<ItemRewardIconHub> Helpers::CreateAscensionPointItemUIElement(
    const OstrelApp& app, const Ref<Component>& container, const CharacterPrototype& character,
    int64_t neededCount, ElementFragmentSize size, bool enforceUIPanel, OnTextureLoaded onTextureLoadCB) {
  const int32_t owned =
      app.GetProfile().CharacterManager().GetCharacterByProtoId(character.ProtoID)->AscendedTalentPoints();
  const Item item{.type = "AscensionPoints",
                  .protoID = character.ProtoID,
                  .itemName = "tf_talent_points",
                  .itemDesc = "tf_talent_points_function_desc",
                  .countText = std::to_string(owned),
                  .level = 0,
                  .affinity = character.damageType,
                  .onTextureLoadCB = std::move(onTextureLoadCB)};
  const Ref<ItemRewardIconHub> icon =
      MakeIcon(app, {container, size, false, enforceUIPanel}, item, Mask::NONE);
  if (icon && neededCount >= 0) {
    icon->SetItemName(GetNumberWithAbbreviation(neededCount) + "/" + GetNumberWithAbbreviation(owned));
  }
  return icon;
}

Ref<AllianceEmblemHub> Helpers::CreateEmblemUIElement(Widget& container, const AllianceEmblemData& emblem,
                                                      bool enforceUIPanel) {
  const Ref<AllianceEmblemHub> hub = FrameworkUIHelpers::InstantiateUIPrefab<AllianceEmblemHub>(
      *LayoutOf("emblemPrefab"), &container, enforceUIPanel);
  hub->Setup(emblem, container);
  return hub;
}

Ref<AllianceEmblemHub> Helpers::CreateEmblemUIElement(Widget& container, const Json::Value& emblem,
                                                      bool enforceUIPanel) {
  return CreateEmblemUIElement(container, AllianceEmblemData(emblem), enforceUIPanel);
}

// --- rewards

Ref<ItemRewardIconHub> Helpers::CreateItemUIElementForReward(const OstrelApp& app, const Reward& reward,
                                                             const Ref<Component>& currencyContainer,
                                                             const Ref<Component>& itemContainer,
                                                             ElementFragmentSize size, bool createPanel,
                                                             bool addDragable, DecoratorMask mask,
                                                             bool showShardCount) {
  const bool first = reward.isFirstTimeReward;
  const auto currencyIcon = [&](const std::string& id) -> Ref<ItemRewardIconHub> {
    const auto currency = app.GetProtoDB().GetPrototype<CurrencyPrototype>(id);
    if (!currency) return nullptr;
    return CreateCurrencyItemUIElement(app, currencyContainer, *currency, reward.GetPotentialRange(), size,
                                       first, createPanel, {}, mask);
  };

  Ref<ItemRewardIconHub> icon;
  if (reward.Type == Reward::RewardTrophy) {
    icon = currencyIcon(trophyCurrency);
  } else if (reward.Type == Reward::RewardCurrency) {
    icon = currencyIcon(reward.ID);
  } else if (reward.Type == Reward::RewardPlayerXP && reward.Amount > 0) {
    icon = currencyIcon(experienceCurrency);
  } else if (reward.Type == Reward::RewardPlayerXP) {
    LoggingManager::LogError(
        "Helpers.CreateItemUIElementForReward: the amount of currency was 0, please fix!");
  } else if (reward.Type == Reward::RewardShard) {
    if (const auto shard = RecordOf<ShardPrototype>(app, reward, "shardItemUIElement for null shardProto")) {
      icon = CreateShardItemUIElement(app, itemContainer, *shard, reward.GetPotentialRange(), size, first,
                                      createPanel, {}, mask, showShardCount);
    }
  } else if (reward.Type == Reward::RewardXp) {
    if (const auto item = RecordOf<XPItemPrototype>(app, reward, "XPItemUIElement for null xpItem")) {
      icon =
          CreateXPItemUIElement(app, itemContainer, *item, reward.Amount, size, first, createPanel, {}, mask);
    }
  } else if (reward.Type == Reward::RewardMaterial) {
    if (const auto material =
            RecordOf<MaterialPrototype>(app, reward, "MaterialItemUIElement for null materialPrototype")) {
      icon = CreateMaterialItemUIElement(app, itemContainer, *material, reward.Amount, reward.Rank, size,
                                         first, createPanel, {}, mask);
    }
  } else if (reward.Type != Reward::RewardCharacter) {
    LoggingManager::LogError("Helpers.CreateItemUIElementForReward: The reward type " + reward.Type +
                             " is not handled");
  }
  if (icon && addDragable) AddDragable(icon->Owner());
  return icon;
}

std::string Helpers::GetRewardName(const OstrelApp& app, const std::string& type, const std::string& id) {
  if (type == Reward::RewardCurrency) return NameOfRecord(app, id, &CurrencyPrototype::DisplayName);
  if (type == Reward::RewardPlayerXP)
    return NameOfRecord(app, experienceCurrency, &CurrencyPrototype::DisplayName);
  if (type == Reward::RewardShard) return NameOfRecord(app, id, &ShardPrototype::Name);
  if (type == Reward::RewardXp) return NameOfRecord(app, id, &XPItemPrototype::Name);
  if (type == Reward::RewardMaterial) return NameOfRecord(app, id, &MaterialPrototype::Name);
  LoggingManager::LogError("Helpers.GetRewardName: The reward type " + type + " is not handled");
  return "";
}

// --- the heroes of shards

std::shared_ptr<const CharacterPrototype> Helpers::GetCharacterProtoByShardName(
    const CharacterAttributeIndex& cache, const ProtoDBManager& protoDB, std::string_view shardName) {
  return protoDB.GetPrototype<CharacterPrototype>(cache.GetCharacterProtoIDByShardID(shardName));
}

std::optional<std::string> Helpers::GetCharacterIdByShardName(std::string_view shardName,
                                                              const Heroes& ownedCharacters) {
  for (const std::shared_ptr<CharacterInstance>& hero : ownedCharacters) {
    if (hero->GetPrototype() && hero->GetPrototype()->shardProtoId == shardName) return hero->ID();
  }
  return std::nullopt;
}

std::string Helpers::GetActualShardSpriteName(const ShardPrototype& shard,
                                              const CharacterManager& characters) {
  const CharacterManager::Character hero = characters.GetCharacterByShardName(shard.ProtoID);
  return hero && (hero->IsReadyToAscend() || hero->IsAscended()) ? shard.AscendedSpriteName
                                                                 : shard.SpriteName;
}
