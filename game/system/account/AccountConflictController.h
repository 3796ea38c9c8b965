#pragma once

#include "game/cellar/Event.h"
#include "game/ui/framework/UIElement.h"
#include "json/Value.h"

class AccountConflictProfileElement;
class Label;

struct AccountConflictData {
  std::string AuthType;  // the sign-in that has found the other game
  Json::Value LocalProfileData, RemoteProfileData;
  Action<> LocalProfileCallback, RemoteProfileCallback;
};

// The games platform has another game of this player than this device. This screen shows both next to each
// other, and the player must choose one. It cannot be closed in any other way.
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
