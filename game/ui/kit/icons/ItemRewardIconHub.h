#pragma once

#include "engine/base/Query.h"
#include "game/cellar/BattleWords.h"
#include "game/ui/framework/UIElement.h"
#include "game/ui/kit/icons/SmartUITextureIcon.h"
#include "game/ui/kit/tooltips/TooltipData.h"

class Label;
class LocalizationManager;
class LongTouchTooltipInitiator;
class SmartUITexture;
class TweenAlpha;
class VFXBase;

// The icon of a reward or item on any screen: its picture in a frame, with amount, affinity and level.
// Functions in Helpers make and fill it. A layout leaves out what it does not need.
class ItemRewardIconHub final : public UIElement {
 public:
  static void Describe(Type<ItemRewardIconHub>& type);

  enum class DecoratorDisplayMask : int32_t {
    NONE = 0,
    COUNT = 1,
    AFFINITY = 2,
    COUNT_AND_AFFINITY = 3,
    LEVEL = 4,
    COUNT_AND_LEVEL = 5,
    AFFINITY_AND_LEVEL = 6,
    ALL = 7
  };

  struct Item {
    std::string type;  // "Currency", "Shard" ...
    std::string protoID;
    std::string textureName;
    std::string itemName, itemDesc;  // text ids
    std::string countText;           // a number, or a range: "3-7"
    int32_t level = -1;
    BattleWords::DamageType affinity = BattleWords::DamageType::Unset;
    Action<Widget&> onTextureLoadCB;
    bool showShardCount = false;

    // For the tooltip.
    std::vector<TooltipData::Stat> stats;
    std::string characterProtoId;
    Query<std::string()> progressBarTextFunc;
    Query<float()> progressBarValueFunc;
  };

  // --- set by the layout
  Ref<LongTouchTooltipInitiator> tooltip;
  Ref<SmartUITexture> Icon;
  Ref<Sprite> IconSprite, AffinitySprite, BackGroundSprite, CheckSprite;
  Ref<Label> ItemCount, ItemNameLabel, ItemLevel;
  Ref<Widget> CountGroup, AffinityGroup, LevelGroup;
  std::vector<Ref<Widget>> RankStars;
  Ref<Object> vfxCenter;
  Ref<Widget> vfxSortTarget;
  Ref<TweenAlpha> fadeInOut;

  Action<> onClick;
  std::string ItemName, ItemDescription;  // texts, not text ids
  DecoratorDisplayMask LastAppliedMask = DecoratorDisplayMask::NONE;

  // Leaves all decorations hidden, and sends "OnDataSet" to the components beside it.
  void SetData(const LocalizationManager& loc, const Item& item);
  const std::string& ProtoID() const { return _protoID; }
  bool ShowShardCount() const { return _showShardCount; }
  Ref<Sprite> GetIcon() const { return BackGroundSprite; }

  // A summary shortens large numbers.
  void SetItemCount(const std::string& text, bool useSummary);
  void SetItemCount(int64_t count, bool useSummary);
  // For a range, this is the lower end, or the upper one if the lower is 0.
  static int64_t GetLongFromCountText(std::string_view countText);
  void SetItemLevel(const LocalizationManager& loc, int32_t level);
  void SetItemName(const std::string& name);
  void SetRankStarsActive(int32_t count);

  // Shows these and hides the others; the level only if there is one.
  void ApplyDecoratorMask(DecoratorDisplayMask mask);

  void SelectItem(bool select);
  void SetEnableState(bool enabled);  // gray if not
  void SetFadeInOut(bool state);
  // The effect ends by itself, unless its layout says that it loops.
  void TriggerFlashAnimation(const std::string& vfxName, const Ref<Object>& targetParent = nullptr);

  void OnClick() { onClick(); }

  // --- used only by tests so far
  Ref<Label> GetItemCountLabel() const { return ItemCount; }
  void HideItemCount();
  // Changes only these, and leaves the others as they are.
  void SetDecoratorStatesByMask(DecoratorDisplayMask mask, bool state);
  bool IsSlected() const { return _selected; }
  Ref<VFXBase> FlashEffect() const { return _vfxFlash; }

 private:
  SmartUITextureIcon& SmartIcon();
  void ShowPicture(const Item& item);
  void ShowAffinity(BattleWords::DamageType affinity);
  void OfferTooltip(const Item& item);
  void PlaceFlash(VFXBase& effect, const Ref<Object>& targetParent);

  std::optional<SmartUITextureIcon> _smartIcon;
  std::string _protoID;
  int32_t _level = -1;
  bool _showShardCount = false;
  bool _selected = false;
  Ref<VFXBase> _vfxFlash;
};

constexpr ItemRewardIconHub::DecoratorDisplayMask operator&(ItemRewardIconHub::DecoratorDisplayMask a,
                                                            ItemRewardIconHub::DecoratorDisplayMask b) {
  return static_cast<ItemRewardIconHub::DecoratorDisplayMask>(static_cast<int32_t>(a) &
                                                              static_cast<int32_t>(b));
}

constexpr ItemRewardIconHub::DecoratorDisplayMask operator|(ItemRewardIconHub::DecoratorDisplayMask a,
                                                            ItemRewardIconHub::DecoratorDisplayMask b) {
  return static_cast<ItemRewardIconHub::DecoratorDisplayMask>(static_cast<int32_t>(a) |
                                                              static_cast<int32_t>(b));
}
