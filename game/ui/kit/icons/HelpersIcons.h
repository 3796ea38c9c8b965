#pragma once

#include "game/data/records/Reward.h"
#include "game/profile/CharacterInstance.h"
#include "game/ui/kit/icons/ItemRewardIconHub.h"

class AllianceEmblemData;
class AllianceEmblemHub;
class CharacterAttributeIndex;
class CharacterManager;
class CharacterPrototype;
class CurrencyPrototype;
class GearPrototype;
class MaterialPrototype;
class OstrelApp;
class ProtoDBManager;
class ShardPrototype;
class Widget;
class XPItemPrototype;

// Icons of items and rewards. Each becomes a child of its container, in front of it, with those decorations
// that the mask allows. Null if there is no layout of the kind in that size.
namespace Helpers {

JSON_ENUM(ElementFragmentSize, _52, _70, _95, _125, _200);
using DecoratorMask = ItemRewardIconHub::DecoratorDisplayMask;
using OnTextureLoaded = Action<Widget&>;

// Adds the layout for this kind of item, still without data.
Ref<Object> AddItemUItoComponent(const Ref<Component>& component, std::string_view fragmentType,
                                 const std::string& fragmentID, ElementFragmentSize size, bool addHighlight,
                                 bool enforceUIPanel = true);

// `countRange` is a number, or a range such as "3-7".
Ref<ItemRewardIconHub> CreateCurrencyItemUIElement(const OstrelApp& app, const Ref<Component>& container,
                                                   const CurrencyPrototype& currency,
                                                   const std::string& countRange, ElementFragmentSize size,
                                                   bool isFirstTimeReward, bool enforceUIPanel = true,
                                                   OnTextureLoaded onTextureLoadCB = {},
                                                   DecoratorMask mask = DecoratorMask::ALL);
Ref<ItemRewardIconHub> CreateCurrencyItemUIElement(const OstrelApp& app, const Ref<Component>& container,
                                                   const CurrencyPrototype& currency, int64_t count,
                                                   ElementFragmentSize size, bool enforceUIPanel = true,
                                                   OnTextureLoaded onTextureLoadCB = {},
                                                   DecoratorMask mask = DecoratorMask::ALL);
Ref<ItemRewardIconHub> CreateShardItemUIElement(const OstrelApp& app, const Ref<Component>& container,
                                                const ShardPrototype& shard, const std::string& countRange,
                                                ElementFragmentSize size, bool isFirstTimeReward,
                                                bool enforceUIPanel = true,
                                                OnTextureLoaded onTextureLoadCB = {},
                                                DecoratorMask mask = DecoratorMask::ALL,
                                                bool showShardCount = false);
Ref<ItemRewardIconHub> CreateShardItemUIElement(const OstrelApp& app, const Ref<Component>& container,
                                                const ShardPrototype& shard, int64_t count,
                                                ElementFragmentSize size, bool enforceUIPanel = true,
                                                OnTextureLoaded onTextureLoadCB = {},
                                                DecoratorMask mask = DecoratorMask::ALL,
                                                bool showShardCount = false);
Ref<ItemRewardIconHub> CreateXPItemUIElement(const OstrelApp& app, const Ref<Component>& container,
                                             const XPItemPrototype& item, const std::string& countRange,
                                             ElementFragmentSize size, bool isFirstTimeReward,
                                             bool enforceUIPanel = true, OnTextureLoaded onTextureLoadCB = {},
                                             DecoratorMask mask = DecoratorMask::ALL);
Ref<ItemRewardIconHub> CreateXPItemUIElement(const OstrelApp& app, const Ref<Component>& container,
                                             const XPItemPrototype& item, int64_t count,
                                             ElementFragmentSize size, bool isFirstTimeReward,
                                             bool enforceUIPanel = true, OnTextureLoaded onTextureLoadCB = {},
                                             DecoratorMask mask = DecoratorMask::ALL);
Ref<ItemRewardIconHub> CreateMaterialItemUIElement(const OstrelApp& app, const Ref<Component>& container,
                                                   const MaterialPrototype& material, int64_t count,
                                                   int32_t rank, ElementFragmentSize size,
                                                   bool isFirstTimeReward, bool enforceUIPanel = true,
                                                   OnTextureLoaded onTextureLoadCB = {},
                                                   DecoratorMask mask = DecoratorMask::ALL);
// heroes/gear/GearIcon.cpp
Ref<ItemRewardIconHub> CreateGearItemUIElement(const OstrelApp& app, const Ref<Component>& container,
                                               const GearPrototype& gear, const std::string& characterProtoId,
                                               int64_t count, int32_t level, ElementFragmentSize size,
                                               bool enforceUIPanel = true,
                                               OnTextureLoaded onTextureLoadCB = {},
                                               DecoratorMask mask = DecoratorMask::ALL);
// Shows "needed/owned", unless the needed count is negative. It has no decorations.
Ref<ItemRewardIconHub> CreateAscensionPointItemUIElement(const OstrelApp& app,
                                                         const Ref<Component>& container,
                                                         const CharacterPrototype& character,
                                                         int64_t neededCount, ElementFragmentSize size,
                                                         bool enforceUIPanel = true,
                                                         OnTextureLoaded onTextureLoadCB = {});
// Null for a whole hero, which needs a card instead, and for types that the game does not know.
Ref<ItemRewardIconHub> CreateItemUIElementForReward(const OstrelApp& app, const Reward& reward,
                                                    const Ref<Component>& currencyContainer,
                                                    const Ref<Component>& itemContainer,
                                                    ElementFragmentSize size, bool createPanel,
                                                    bool addDragable, DecoratorMask mask = DecoratorMask::ALL,
                                                    bool showShardCount = false);
Ref<AllianceEmblemHub> CreateEmblemUIElement(Widget& container, const AllianceEmblemData& emblem,
                                             bool enforceUIPanel = false);
Ref<AllianceEmblemHub> CreateEmblemUIElement(Widget& container, const Json::Value& emblem,
                                             bool enforceUIPanel = false);

// Lets drags on the object move the scroll view that contains it.
void AddDragable(Object& object, Vec3 size = Vec3(100));
// Returns a text id.
std::string GetRewardName(const OstrelApp& app, const std::string& type, const std::string& id);

using Heroes = std::vector<std::shared_ptr<CharacterInstance>>;
std::shared_ptr<const CharacterPrototype> GetCharacterProtoByShardName(const CharacterAttributeIndex& cache,
                                                                       const ProtoDBManager& protoDB,
                                                                       std::string_view shardName);
std::optional<std::string> GetCharacterIdByShardName(std::string_view shardName,
                                                     const Heroes& ownedCharacters);
std::string GetActualShardSpriteName(const ShardPrototype& shard, const CharacterManager& characters);

// The layout of a kind and size, such as "matPrefab_" and 95. Null if there is none.
Ref<Object> GetDynamicPrefab(std::string_view root, ElementFragmentSize size);
void LiftAboveContainer(Object& element, const Ref<Component>& container);

}  // namespace Helpers
