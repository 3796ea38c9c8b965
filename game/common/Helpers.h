#pragma once

#include "game/battle/BattleManager.h"
#include "game/data/HeroStat.h"
#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Camera;
class Grid;
class LocalizationManager;
class OstrelApp;
class ScrollView;
class Widget;

// What every feature asks for: texts of numbers and times, and pop-ups of the usual kinds. The groups stand
// in files of their own.
class Helpers {
 public:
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
  static std::string GetDamageTypeTexture(BattleManager::DamageType damageType);
  // The text, with the colors that it names.
  static std::string GetLocalizationColor(const std::string& id, const LocalizationManager& loc);

  // Halves go up, below zero too.
  static float Round(float f) { return std::floor(f + 0.5f); }
  static int32_t RoundToInt(float f) { return static_cast<int32_t>(Round(f)); }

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
  static std::string QueueConfirmPopup(const std::string& title, const std::string& description,
                                       PopupAction okButtonCallback, const std::string& okButtonText = "",
                                       PopupAction cancelButtonCallback = {},
                                       const std::string& cancelButtonText = "", bool xButtonEnabled = true,
                                       bool cancelButtonEnabled = true,
                                       PopupImportance importance = PopupImportance::Unimportant,
                                       Action<> onClosed = {}, const std::string& uiGroupIdentifier = "",
                                       LayerIndex layer = UILayerEnums::ConfirmationLayer);
  static std::string QueueErrorPopup(const std::string& title, const std::string& description,
                                     PopupAction okButtonCallback, const std::string& okButtonText = "",
                                     PopupAction cancelButtonCallback = {},
                                     const std::string& cancelButtonText = "",
                                     PopupImportance importance = PopupImportance::Notification,
                                     Action<> onClosed = {}, const std::string& uiGroupIdentifier = "");
  // Nothing to see: the action runs when it is this pop-up's turn, and closes it when it is done.
  static std::string QueueActionPopup(PopupAction action, bool blockInput = false,
                                      PopupImportance importance = PopupImportance::Action,
                                      Action<> onClosed = {}, const std::string& uiGroupIdentifier = "");
  static std::string QueueActionPopup(std::function<Routine(PopupBehaviour&)> action,
                                      bool autoCloseAtEnd = true, bool blockInput = false,
                                      PopupImportance importance = PopupImportance::Action,
                                      const std::string& uiGroupIdentifier = "");

  // Both end in a restart of the game, however they are closed.
  static void ShowOOSPopup(const std::optional<std::string>& optionalText = {});
  static void NeedRelaunchPopup();
  // Without a way to cancel, onClick runs however it is closed.
  static void ShowRetryErrorPopup(const std::string& errorLocalizationString, Action<> onClick,
                                  bool allowCancel = true, Action<> onCancel = {});

  // --- places on the screen, and small things (HelpersScreen.cpp)

  struct Plane {  // holds the points p with normal * p + distance = 0
    Vec3 normal;
    float distance;
  };

  static Ref<Camera> GetCameraInHierarchy(const Object& object);
  // Where a widget seems to be in what another camera sees.
  static Vec3 UIWidgetToWorld(const Camera& camera, const Widget& widget);
  // (0, 0, 0) when the ray does not meet the plane.
  static Vec3 RaycastPlane(const Ray& ray, const Plane& plane);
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
    for (size_t i = count; i < pool.size(); ++i) pool[i]->Owner().SetActive(false);
  }

  static bool IsValidEmail(std::string_view email);

  // Whether the game has been started on this device before.
  static void QuoncesSetFirstRun();
  static std::string QuoncesGetAppLaunchEventName();
};
