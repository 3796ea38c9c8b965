// The icon of a piece of gear, with the stats that it gives.
#include "engine/device/Culture.h"
#include "game/cellar/Files.h"
#include "game/combat/sim/CombatUtils.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/records/GearPrototype.h"
#include "game/data/records/StatPrototype.h"
#include "game/heroes/gear/HeroGearController.h"
#include "game/ui/kit/icons/HelpersIcons.h"

namespace {

std::vector<TooltipData::Stat> StatsOf(const GearPrototype& gear, const std::string& heroProtoId,
                                       const OstrelApp& app) {
  std::vector<TooltipData::Stat> stats;
  for (const auto& [stat, value] :
       app.GetHeroGearController().GetGearStats(heroProtoId, gear.ProtoID, ShownProfile())) {
    const auto record = CombatUtils::GetPrototypeFromHeroStat(app.GetProtoDB(), stat);
    if (!record) continue;
    stats.push_back({app.GetLocalizationManager().T(record->Abbreviation),
                     Culture::Format(value, Files::StandardNumberFormat)});
  }
  return stats;
}

}  // namespace

Ref<ItemRewardIconHub> Helpers::CreateGearItemUIElement(const OstrelApp& app, const Ref<Component>& container,
                                                        const GearPrototype& gear,
                                                        const std::string& characterProtoId, int64_t count,
                                                        int32_t level, ElementFragmentSize size,
                                                        bool enforceUIPanel, OnTextureLoaded onTextureLoadCB,
                                                        DecoratorMask mask) {
  const bool isMaxLevel = app.GetHeroGearController().IsMaxLevel(characterProtoId, ShownProfile());
  const ItemRewardIconHub::Item item{.type = Files::GearFragment,
                                     .protoID = gear.ProtoID,
                                     .textureName = gear.Icon,
                                     .itemName = gear.Name,
                                     .itemDesc = isMaxLevel ? TextId() : gear.Description,
                                     .countText = "-1",
                                     .level = level,
                                     .onTextureLoadCB = std::move(onTextureLoadCB),
                                     .stats = StatsOf(gear, characterProtoId, app),
                                     .characterProtoId = characterProtoId};
  const Ref<Object> made =
      AddItemUItoComponent(container, item.type, item.protoID, size, false, enforceUIPanel);
  const Ref<ItemRewardIconHub> icon = made ? made->Get<ItemRewardIconHub>() : nullptr;
  if (!icon) return nullptr;
  icon->SetData(app.GetLocalizationManager(), item);
  const DecoratorMask decorations = (count > 0 ? DecoratorMask::COUNT : DecoratorMask::NONE) |
                                    (level >= 1 ? DecoratorMask::LEVEL : DecoratorMask::NONE);
  icon->ApplyDecoratorMask(decorations & mask);
  return icon;
}
