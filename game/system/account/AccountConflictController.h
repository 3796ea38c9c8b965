#pragma once

#include "game/cellar/Event.h"
#include "game/ui/framework/UIElement.h"
#include "json/Value.h"

class AccountConflictProfileElement;
class Label;

struct AccountConflictData {
  std::string AuthType;  // the kind of sign-in that has brought the other game
  Json::Value LocalProfileData, RemoteProfileData;
  Action<> LocalProfileCallback, RemoteProfileCallback;
};

// The games platform knows another game of this player than the one on this device. Both stand side by side,
// and the player says which one goes on. There is no way past it.
class AccountConflictController final : public UIElement {
 public:
  static constexpr const char* UIKey = "accountconflict";
  static constexpr EventName<> AccountConflictResolvedEventName{"AccountConflitResolved"};
  static constexpr const char* AuthTypeGooglePlay = "GooglePlay";
  static constexpr const char* AuthTypeDefault = "Default";
  static void Describe(Type<AccountConflictController>& type);

  // --- set by the layout
  Ref<Label> title, description, localProfileButtonText, remoteProfileButtonText;
  Ref<AccountConflictProfileElement> localProfileInfo, remoteProfileInfo;

  static void ShowPopup(const std::string& authType, const Json::Value& localProfileData,
                        const Json::Value& remoteProfileData, Action<> localProfileCallback,
                        Action<> remoteProfileCallback);

  void OnEnter(int32_t direction, const std::any& param) override;
  using UIElement::OnExit;
  void OnExit(int32_t) override { _data = nullptr; }
  void OnBack() override {}
  void Close() override;
  void OnDestroyed() override;

  // --- bound to the buttons in the layout
  void OnLocalProfileButtonClick() { Choose(&AccountConflictData::LocalProfileCallback); }
  void OnRemoteProfileButtonClick() { Choose(&AccountConflictData::RemoteProfileCallback); }

 private:
  void Choose(Action<> AccountConflictData::*side);
  void HandleMultiDeviceResolve();

  std::shared_ptr<AccountConflictData> _data;
};
