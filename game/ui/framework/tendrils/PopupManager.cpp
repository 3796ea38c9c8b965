#include "game/ui/framework/tendrils/PopupManager.h"

#include "engine/base/Bin.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/tendrils/TendrilManager.h"

PopupManager::PopupManager(UIManager& uiManager) : _uiManager(&uiManager) {
  _heard.On(uiManager.Events(), PopupsTendril::DISPLAY_STATUS_CHANGED_EVENT,
            {this, &PopupManager::TakeBackKey});
}

PopupsTendril& PopupManager::GlobalPopups() {
  if (!_globalPopups) {
    _globalPopupsElementsManager = std::make_unique<UIElementsManager>(TargetPrioritizerType::Naive);
    _globalPopups = std::make_unique<PopupsTendril>();
    _globalPopups->Setup(std::string(GlobalPopupsTendrilId), nullptr, *_uiManager,
                         *_globalPopupsElementsManager);
  }
  return *_globalPopups;
}

PopupsTendril& PopupManager::CurrentOrGlobal(const std::string& uiGroupIdentifier, bool queueGlobally) {
  const Ref<TendrilCollection> current = _uiManager->GetTendrilManager().Current();
  if (queueGlobally || !current) return GlobalPopups();
  return current->GetTendril<PopupsTendril>(uiGroupIdentifier.empty() ? std::string(DefaultTendrilId)
                                                                      : uiGroupIdentifier);
}

std::string PopupManager::QueuePopup(std::string_view prefabKey, PopupData data, LayerIndex layer,
                                     PopupImportance importance, Action<> onClosed, bool,
                                     const std::string& uiGroupIdentifier, bool queueGlobally) {
  return CurrentOrGlobal(uiGroupIdentifier, queueGlobally)
      .Queue(std::string(prefabKey), std::move(data), layer, static_cast<int32_t>(importance),
             std::move(onClosed));
}

std::string PopupManager::PrecreatePopup(std::string_view prefabKey, PopupData data, LayerIndex layer,
                                         PopupImportance importance, Action<> onClosed) {
  return CurrentOrGlobal("", false).Precreate(std::string(prefabKey), std::move(data), layer,
                                              static_cast<int32_t>(importance), std::move(onClosed));
}

bool PopupManager::QueuePrecreatedPopup(const std::string& popupGuid) {
  return CurrentOrGlobal("", false).QueuePrecreated(popupGuid);
}

void PopupManager::CancelPopup(const std::string& popupGuid) {
  if (_globalPopups) _globalPopups->Close(popupGuid);
  const Ref<TendrilCollection> current = _uiManager ? _uiManager->GetTendrilManager().Current() : nullptr;
  if (current) current->Foreach<PopupsTendril>([&](PopupsTendril& popups) { popups.Close(popupGuid); });
}

bool PopupManager::IsDisplayingPopup() const {
  const Ref<TendrilCollection> current = _uiManager ? _uiManager->GetTendrilManager().Current() : nullptr;
  bool displaying = false;
  if (current) {
    current->Foreach<PopupsTendril>(
        [&](PopupsTendril& popups) { return displaying = popups.IsDisplayingPopup(); });
  }
  return displaying;
}

void PopupManager::OnUpdate() {
  if (_globalPopups) _globalPopups->OnUpdate();
}

void PopupManager::TakeBackKey(const PopupsTendril::DisplayStatusChangedData& changed) {
  if (changed.tendrilId != GlobalPopupsTendrilId) return;
  if (changed.displaying) {
    _uiManager->GetInputDispatcher().RegisterReceiver(this);
  } else {
    _uiManager->GetInputDispatcher().UnregisterReceiver(this);
  }
}

void PopupManager::OnProcessInput(InputType input) {
  if (input == InputType::BackKey) GlobalPopups().OnBack();
}

void PopupManager::TeardownGlobalPopups() {
  if (!_globalPopups) return;
  _globalPopups->Teardown();
  _globalPopupsElementsManager->Teardown();
  Bin::Add(std::move(_globalPopups));
  Bin::Add(std::move(_globalPopupsElementsManager));
}

void PopupManager::Teardown() {
  TeardownGlobalPopups();
  _heard.End();
  _uiManager = nullptr;
}
