#pragma once

#include "game/ui/framework/InputDispatcher.h"
#include "game/ui/framework/tendrils/PopupsTendril.h"

// Shows the pop-ups of all features. A pop-up belongs to the screens that were current when it was queued,
// and sleeps and wakes with them. If there are none, or on request, it is global.
class PopupManager : public Tracked, public IInputReceiver {
 public:
  static constexpr std::string_view DefaultTendrilId = "Legacy_Popups";
  static constexpr std::string_view GlobalPopupsTendrilId = "Global_Popups";
  static constexpr const char* HubTendrilId = "skyholmPopupSequence";  // what waits for the player at home
  static constexpr auto DISMISS_CURRENT_POPUP_EVENT = PopupsTendril::DISMISS_CURRENT_POPUP_EVENT;
  static constexpr auto FirstPopupShownMessage = PopupsTendril::FIRST_POPUP_SHOWN_EVENT;
  static constexpr auto LastPopupPoppedMessage = PopupsTendril::LAST_POPUP_CLOSED_EVENT;

  explicit PopupManager(UIManager& uiManager);

  // Returns the pop-up's id. onClosed runs once, whether it is closed, cancelled, pushed out or torn down.
  std::string QueuePopup(std::string_view prefabKey, PopupData data, LayerIndex layer,
                         PopupImportance importance = PopupImportance::Normal, Action<> onClosed = {},
                         bool permanent = false, const std::string& uiGroupIdentifier = "",
                         bool queueGlobally = false);
  std::string PrecreatePopup(std::string_view prefabKey, PopupData data, LayerIndex layer,
                             PopupImportance importance = PopupImportance::Normal, Action<> onClosed = {});
  bool QueuePrecreatedPopup(const std::string& popupGuid);
  void CancelPopup(const std::string& popupGuid);

  bool IsDisplayingPopup() const;  // on the current screens
  bool IsShowingGlobalPopup() const { return _globalPopups && _globalPopups->IsDisplayingPopup(); }
  PopupsTendril& GlobalPopups();

  void OnUpdate();
  void Teardown();
  void TeardownGlobalPopups();

  int32_t InputReceiverPriority() const override {
    return static_cast<int32_t>(InputProcessorPriority::GlobalPopups);
  }
  void OnProcessInput(InputType input) override;

  // For buttons that do nothing but close their pop-up.
  static void ClosePopup(PopupBehaviour& popup) { popup.Close(); }

 private:
  void TakeBackKey(const PopupsTendril::DisplayStatusChangedData& changed);
  PopupsTendril& CurrentOrGlobal(const std::string& uiGroupIdentifier, bool queueGlobally);

  Ref<UIManager> _uiManager;
  std::unique_ptr<PopupsTendril> _globalPopups;
  std::unique_ptr<UIElementsManager> _globalPopupsElementsManager;
  Listening _heard;
};
