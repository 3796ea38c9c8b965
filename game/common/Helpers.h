#pragma once

#include "engine/base/Query.h"
#include "game/cellar/BattleWords.h"
#include "game/cellar/HeroStat.h"
#include "game/data/records/Currency.h"
#include "game/data/records/Reward.h"
#include "game/profile/CharacterInstance.h"
#include "game/ui/framework/popups/PopupQuestion.h"
#include "game/ui/kit/icons/ItemRewardIconHub.h"
#include "json/Converter.h"

class AllianceEmblemData;
class AllianceEmblemHub;
class BattleInstance;
class Camera;
class CampaignManager;
class CampaignMap;
class CampaignPrototype;
class CharacterManager;
class CharacterPrototype;
class CurrencyPrototype;
class GearPrototype;
class Grid;
class HeroPickerItemController;
class LocalizationManager;
class MapPrototype;
class MaterialPrototype;
class OstrelApp;
class ScriptedBattlePrototype;
class ScrollView;
class ShardPrototype;
class Widget;
class XPItemPrototype;
enum class ConditionalOperationType : int32_t;

// What every feature asks for: texts of numbers and times, pop-ups of the usual kinds, icons, costs. The
// groups stand in files of their own.
class Helpers {
 public:
  // --- members of JSON objects (HelpersJson.cpp). One that is missing, or of another kind, gives the
  // default.

  static bool GetJsonValue(const Json::Value& object, std::string_view key, bool absent);
  static int32_t GetJsonValue(const Json::Value& object, std::string_view key, int32_t absent);
  static int64_t GetJsonValue(const Json::Value& object, std::string_view key, int64_t absent);  // or an int
  static float GetJsonValue(const Json::Value& object, std::string_view key, float absent);
  static std::string GetJsonValue(const Json::Value& object, std::string_view key, const std::string& absent);
  static std::string GetJsonValue(const Json::Value& object, std::string_view key, const char* absent);
  // Lists and maps of those five. What they hold converts as best it can, and nothing is skipped.
  template <class T>
  static std::vector<T> GetJsonValue(const Json::Value& object, std::string_view key, std::vector<T> absent);
  template <class T>
  static Json::OrderedMap<T> GetJsonValue(const Json::Value& object, std::string_view key,
                                          Json::OrderedMap<T> absent);
  // Throws for a text that names no member.
  template <Json::NamedEnum T>
  static T GetJsonValueAsEnum(const Json::Value& object, std::string_view key, T absent) {
    const Json::Value name = object[key];
    return name.IsString() ? Json::EnumFromName<T>(name.View()) : absent;
  }

  // Without the empty ones.
  static std::vector<std::string> StringArrayFromJsonKeys(const Json::Value& object,
                                                          const std::vector<std::string>& keys,
                                                          bool forceLowercase);
  static std::vector<int32_t> IntArrayFromJsonKeys(const Json::Value& object,
                                                   const std::vector<std::string>& keys);
  template <class T>
  static std::vector<T>& PadList(std::vector<T>& list, const std::type_identity_t<T>& value, int32_t count) {
    if (std::ssize(list) < count) list.resize(count, value);
    return list;
  }

  static Json::Value RewardAsJson(const std::string& id, const std::string& type, int64_t amount,
                                  int32_t rank);
  static Reward RewardAsObject(const std::string& id, const std::string& type, int64_t amount, int32_t rank);

  // --- numbers and times (HelpersTexts.cpp)

  // 1,999 is "1.9K": what is shown is cut off, never more than there is. Below 1,000 the given format counts.
  static std::string GetNumberWithAbbreviation(int64_t value, std::string_view defaultNumberFormat = "N0");
  // "1:02:05", or with words "1 h 2 m 5 s" of the units that are wanted.
  static std::string PrettyPrintTimeString(int64_t secondsLeft, bool verbose, bool useHours, bool useMinutes,
                                           bool useSeconds);
  static std::string PopulateTimeString(std::string format, int64_t secondsLeft,
                                        const LocalizationManager& loc);
  static std::string TriumphToString(int64_t triumph);
  static float TriumphToUniversePercent(int64_t triumph);

  // Text ids.
  static std::string GetLocStringForStat(HeroStat stat);
  static std::string GetFullLocStringForStat(HeroStat stat);
  static std::string GetDamageTypeLocByString(std::string_view damageType, const LocalizationManager& loc);
  static std::string GetDamageTypeTexture(BattleWords::DamageType damageType);
  // The text, with the colors that it names.
  static std::string GetLocalizationColor(const std::string& id, const LocalizationManager& loc);

  // Halves go up, below zero too.
  static float Round(float f) { return std::floor(f + 0.5f); }
  static int32_t RoundToInt(float f) { return static_cast<int32_t>(Round(f)); }

  static bool CheckConditionalValue(float value, float testValue, ConditionalOperationType condition);

  // The server's day ends at midnight, UTC.
  static int64_t GetEndOfDayTime(const OstrelApp& app);
  static int64_t GetEndOfDayTimeLeft(const OstrelApp& app);

  // --- pop-ups (HelpersPopups.cpp). All texts are ready to show; what is queued returns its id.

  using PopupAction = Action<PopupBehaviour&>;

  // Without a text there is no button.
  static std::string QueueBasicPopup(const std::string& title, const std::string& description,
                                     const std::string& buttonText = "", Action<> onClosed = {},
                                     bool allowClose = true,
                                     PopupImportance importance = PopupImportance::Normal,
                                     bool showXButton = true, const std::string& uiGroupIdentifier = "",
                                     LayerIndex uiLayer = UILayerEnums::ConfirmationLayer,
                                     float displaceZ = 0, bool showUserID = false);
  static std::string QueueImportantPopup(const std::string& title, const std::string& description,
                                         const std::string& okButtonText, Action<> onClosed,
                                         bool showXButton = true, const std::string& uiGroupIdentifier = "");
  static std::string PrecreateBasicPopup(const std::string& title, const std::string& description,
                                         const std::string& buttonText = "", Action<> onClosed = {},
                                         bool allowClose = true,
                                         PopupImportance importance = PopupImportance::Normal);
  static std::string PrecreateImportantPopup(const std::string& title, const std::string& description,
                                             const std::string& okButtonText, Action<> onClosed);
  static std::string QueueConfirmPopup(PopupQuestion question);
  static std::string QueueErrorPopup(PopupQuestion question);
  // Nothing to see: the action runs when it is this pop-up's turn, and closes it when it is done.
  static std::string QueueActionPopup(PopupAction action, bool blockInput = false,
                                      PopupImportance importance = PopupImportance::Action,
                                      Action<> onClosed = {}, const std::string& uiGroupIdentifier = "");
  static std::string QueueActionPopup(Query<Routine(PopupBehaviour&)> action, bool autoCloseAtEnd = true,
                                      bool blockInput = false,
                                      PopupImportance importance = PopupImportance::Action,
                                      const std::string& uiGroupIdentifier = "");

  // Both end in a restart of the game, however they are closed.
  static void ShowOOSPopup(const std::optional<std::string>& optionalText = {});
  static void NeedRelaunchPopup();
  // Without a way to cancel, onClick runs however it is closed.
  static void ShowRetryErrorPopup(const std::string& errorLocalizationString, Action<> onClick,
                                  bool allowCancel = true, Action<> onCancel = {});

  // --- icons of items and rewards (HelpersIcons.cpp). Each is made below its container and drawn above it,
  // with those of its decorations that the mask allows; it is null for a size that has no layout of the kind.

  JSON_MEMBER_ENUM(ElementFragmentSize, _52, _70, _95, _125, _200);
  using DecoratorMask = ItemRewardIconHub::DecoratorDisplayMask;
  using OnTextureLoaded = Action<Widget&>;

  // The layout of a kind, still without data.
  static Ref<Object> AddItemUItoComponent(const Ref<Component>& component, std::string_view fragmentType,
                                          const std::string& fragmentID, ElementFragmentSize size,
                                          bool addHighlight, bool enforceUIPanel = true);

  // A range is a count, or two of them: "3-7".
  static Ref<ItemRewardIconHub> CreateCurrencyItemUIElement(
      const OstrelApp& app, const Ref<Component>& container, const CurrencyPrototype& currency,
      const std::string& countRange, ElementFragmentSize size, bool isFirstTimeReward,
      bool enforceUIPanel = true, OnTextureLoaded onTextureLoadCB = {},
      DecoratorMask mask = DecoratorMask::ALL);
  static Ref<ItemRewardIconHub> CreateCurrencyItemUIElement(
      const OstrelApp& app, const Ref<Component>& container, const CurrencyPrototype& currency, int64_t count,
      ElementFragmentSize size, bool enforceUIPanel = true, OnTextureLoaded onTextureLoadCB = {},
      DecoratorMask mask = DecoratorMask::ALL);
  static Ref<ItemRewardIconHub> CreateShardItemUIElement(
      const OstrelApp& app, const Ref<Component>& container, const ShardPrototype& shard,
      const std::string& countRange, ElementFragmentSize size, bool isFirstTimeReward,
      bool enforceUIPanel = true, OnTextureLoaded onTextureLoadCB = {},
      DecoratorMask mask = DecoratorMask::ALL, bool showShardCount = false);
  static Ref<ItemRewardIconHub> CreateShardItemUIElement(
      const OstrelApp& app, const Ref<Component>& container, const ShardPrototype& shard, int64_t count,
      ElementFragmentSize size, bool enforceUIPanel = true, OnTextureLoaded onTextureLoadCB = {},
      DecoratorMask mask = DecoratorMask::ALL, bool showShardCount = false);
  static Ref<ItemRewardIconHub> CreateXPItemUIElement(const OstrelApp& app, const Ref<Component>& container,
                                                      const XPItemPrototype& item,
                                                      const std::string& countRange, ElementFragmentSize size,
                                                      bool isFirstTimeReward, bool enforceUIPanel = true,
                                                      OnTextureLoaded onTextureLoadCB = {},
                                                      DecoratorMask mask = DecoratorMask::ALL);
  static Ref<ItemRewardIconHub> CreateXPItemUIElement(const OstrelApp& app, const Ref<Component>& container,
                                                      const XPItemPrototype& item, int64_t count,
                                                      ElementFragmentSize size, bool isFirstTimeReward,
                                                      bool enforceUIPanel = true,
                                                      OnTextureLoaded onTextureLoadCB = {},
                                                      DecoratorMask mask = DecoratorMask::ALL);
  static Ref<ItemRewardIconHub> CreateMaterialItemUIElement(
      const OstrelApp& app, const Ref<Component>& container, const MaterialPrototype& material, int64_t count,
      int32_t rank, ElementFragmentSize size, bool isFirstTimeReward, bool enforceUIPanel = true,
      OnTextureLoaded onTextureLoadCB = {}, DecoratorMask mask = DecoratorMask::ALL);
  static Ref<ItemRewardIconHub> CreateGearItemUIElement(const OstrelApp& app, const Ref<Component>& container,
                                                        const GearPrototype& gear,
                                                        const std::string& characterProtoId, int64_t count,
                                                        int32_t level, ElementFragmentSize size,
                                                        bool enforceUIPanel = true,
                                                        OnTextureLoaded onTextureLoadCB = {},
                                                        DecoratorMask mask = DecoratorMask::ALL);
  // Says "needed/owned", unless the needed count is negative. It has no decorations.
  static Ref<ItemRewardIconHub> CreateAscensionPointItemUIElement(
      const OstrelApp& app, const Ref<Component>& container, const CharacterPrototype& character,
      int64_t neededCount, ElementFragmentSize size, bool enforceUIPanel = true,
      OnTextureLoaded onTextureLoadCB = {});
  // Null for a whole hero, who is shown by a card, and for what the game does not know.
  static Ref<ItemRewardIconHub> CreateItemUIElementForReward(
      const OstrelApp& app, const Reward& reward, const Ref<Component>& currencyContainer,
      const Ref<Component>& itemContainer, ElementFragmentSize size, bool createPanel, bool addDragable,
      DecoratorMask mask = DecoratorMask::ALL, bool showShardCount = false);
  static Ref<AllianceEmblemHub> CreateEmblemUIElement(Widget& container, const AllianceEmblemData& emblem,
                                                      bool enforceUIPanel = false);
  static Ref<AllianceEmblemHub> CreateEmblemUIElement(Widget& container, const Json::Value& emblem,
                                                      bool enforceUIPanel = false);

  // Drags on the object move the scroll view that holds it.
  static void AddDragable(Object& object, Vec3 size = Vec3(100));
  static std::string GetRewardName(const OstrelApp& app, const std::string& type,
                                   const std::string& id);  // a text id

  using Heroes = std::vector<std::shared_ptr<CharacterInstance>>;
  static std::shared_ptr<const CharacterPrototype> GetCharacterProtoByShardName(
      const CharacterAttributeIndex& cache, const ProtoDBManager& protoDB, std::string_view shardName);
  static std::optional<std::string> GetCharacterIdByShardName(std::string_view shardName,
                                                              const Heroes& ownedCharacters);
  static std::string GetActualShardSpriteName(const ShardPrototype& shard,
                                              const CharacterManager& characters);

  // --- cards of heroes (HelpersHeroCards.cpp). Null for a size that has no card.

  using SimpleHeroes = std::vector<CharacterInstance::SimpleCharacterInstance>;

  // A hero who is not in the list is made up, of that rank and prestige.
  static Ref<Object> AddCharacterUItoComponent(const Heroes& characters, const Ref<Component>& component,
                                               const std::string& fragmentID, int32_t rank,
                                               int32_t prestigeCount, bool enforceUIPanel = true,
                                               bool basedOnYourInventory = true,
                                               ElementFragmentSize size = ElementFragmentSize::_95,
                                               bool showLevelInsteadOfPowerScore = false);
  // For a hero who is not in the list the card stays empty.
  static Ref<Object> AddSimpleCharacterUItoComponent(const SimpleHeroes& characters,
                                                     const Ref<Component>& component,
                                                     const std::string& fragmentID,
                                                     bool enforceUIPanel = true,
                                                     ElementFragmentSize size = ElementFragmentSize::_70);
  static std::shared_ptr<CharacterInstance> GenerateCharacterInstance(const OstrelApp& app,
                                                                      const std::string& id,
                                                                      const std::string& protoId,
                                                                      int32_t rank, int32_t prestigeCount);
  static bool ShowHeroProfileBadges();  // not on the heroes of another player

  // --- costs, and where things lie in the campaigns (HelpersLookups.cpp)

  static bool UseNewPvpCost();
  static bool IsPrestigeActive();

  // Only with an instance that says so is a battle one of the arena. An unknown cost is an empty list.
  static std::string GetBattleCostId(const ScriptedBattlePrototype& battle, const BattleInstance* instance);
  static std::string GetRevengeCostId(const ScriptedBattlePrototype& battle);
  static std::string GetMachesRefreshCostId(const ScriptedBattlePrototype& battle);
  static std::vector<Currency> GetBattleCost(const ScriptedBattlePrototype& battle,
                                             const BattleInstance* instance);
  static std::vector<Currency> GetPvpRevengeCost(const ScriptedBattlePrototype& battle);
  static std::vector<Currency> GetMatchesRefreshCost(const ScriptedBattlePrototype& battle);
  static std::vector<Currency> GetBattleAutoResolveCost(const ScriptedBattlePrototype& battle,
                                                        const BattleInstance* instance);

  struct PlaceInCampaign {
    std::shared_ptr<const CampaignPrototype> campaign;
    int32_t mapIndex = -1;
    std::string mapID;
  };
  struct PlaceOnMap {
    std::string nodeId;
    int32_t difficulty = 0;  // the battle's place in the node's list: easy, medium, hard
  };

  // Each null or nothing when it is not found.
  static std::shared_ptr<const ScriptedBattlePrototype> GetFirstScriptedBattleProtoFromPvpEventId(
      std::string_view pvpEventId);
  static std::shared_ptr<const CampaignPrototype> GetCampaignForMapId(CampaignManager& campaigns,
                                                                      std::string_view mapProtoId);
  static const CampaignMap* GetCampaignMapForMapId(CampaignManager& campaigns, std::string_view mapProtoId);
  // The first map that has it and is open to the player.
  static std::optional<PlaceInCampaign> GetCampaignForScriptedBattle(const ProtoDBManager& protoDB,
                                                                     CampaignManager& campaigns,
                                                                     std::string_view scriptedBattleId);
  static std::optional<PlaceOnMap> GetNodeAndBattleIdsFromScriptedBattle(const MapPrototype& map,
                                                                         std::string_view scriptedBattleId);

  static int64_t GetCurrencyRewardFromRewardList(const std::vector<Reward>& rewards,
                                                 std::string_view currency);
  static std::vector<Reward> GetPotentialRewardsForCampaignMap(const OstrelApp& app, const CampaignMap* map);
  // The same as whatever is made of an id, a type, an amount and a rank.
  template <class Create>
  static auto GetPotentialRewardsForCampaignMap(const OstrelApp& app, const CampaignMap* map, Create create) {
    std::vector<std::invoke_result_t<Create, std::string, std::string, int64_t, int32_t>> elements;
    for (const Reward& reward : GetPotentialRewardsForCampaignMap(app, map)) {
      elements.push_back(create(reward.ID, reward.Type, reward.Amount, reward.Rank));
    }
    return elements;
  }
  // Fills the grid with their icons. Counts the rewards that cannot be shown too.
  static int32_t CreatePotentialRewardsGridChildrenForCampaignMap(const OstrelApp& app,
                                                                  const CampaignMap* map, Grid& grid);

  // --- places on the screen, and small things (HelpersScreen.cpp)

  struct Plane {  // holds the points p with normal * p + distance = 0
    Vec3 normal;
    float distance;
  };

  static void MoveVFXToUI(Component& particleEffect);
  static Ref<Camera> GetCameraInHierarchy(const Object& object);
  // Where a widget seems to be in what another camera sees.
  static Vec3 UIWidgetToWorld(const Camera& camera, const Widget& widget);
  // (0, 0, 0) when the ray does not meet the plane.
  static Vec3 RaycastPlane(const Ray& ray, const Plane& plane);
  static Vec3 RaycastPlane(Vec3 origin, Vec3 direction, const Plane& plane) {
    return RaycastPlane({origin, direction}, plane);
  }
  static Vec3 ScreenToPlane(Vec2 screenPoint, const Camera& camera, const Plane& plane);
  // In degrees: 180 for who looks at the camera.
  static float FaceCameraAngle(Vec3 objectCenter, Vec3 objectForward, Vec3 cameraPosition);
  static float RepeatAngle(float degrees);  // from -180 up to 180
  static Vec3 RepeatEulerAngle(Vec3 degrees);

  static void ScaleInUIObject(Object& object);
  static void SimpleHorizontalCenterOnGridItemInScrollView(ScrollView& scroll, const Grid& grid,
                                                           int32_t itemIndex);
  static float NormalizedHorizontalPosition(const Ref<ScrollView>& scroll);  // -1 when it has none

  // Shows so many items of a list. Those of the pool are used again; the rest of them hides.
  template <class T>
  static void CreateReusableItemsWithPool(int32_t count, std::vector<Ref<T>>& pool, Object& parent,
                                          const std::function<Ref<T>()>& instantiator,
                                          const std::function<void(int32_t, const Ref<T>&)>& initializer) {
    for (int32_t i = 0; i < count; ++i) {
      if (i == static_cast<int32_t>(pool.size())) pool.push_back(instantiator());
      const Ref<T> item = pool.at(i);
      item->Owner().SetActive(true);
      item->Owner().SetParent(&parent);
      item->Owner().SetLocalScale(Vec3(1));
      initializer(i, item);
    }
    for (size_t i = std::max(count, 0); i < pool.size(); ++i) pool[i]->Owner().SetActive(false);
  }

  static bool IsValidEmail(std::string_view email);

  // Whether the game has been started on this device before.
  static void QuoncesSetFirstRun();
  static std::string QuoncesGetAppLaunchEventName();

  static bool NativeIOSRateAccess() { return false; }  // this device has no prompt of its own for ratings

 private:
  // The layout of a kind and size, such as "matPrefab_" and 95; null when there is none.
  static Ref<Object> GetDynamicPrefab(std::string_view root, ElementFragmentSize size);
  static Ref<HeroPickerItemController> AddHeroCard(const Ref<Component>& container, ElementFragmentSize size,
                                                   bool enforceUIPanel);
  static void LiftAboveContainer(Object& element, const Ref<Component>& container);
};
