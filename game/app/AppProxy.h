#pragma once

#include "engine/content/Asset.h"
#include "engine/objects/Component.h"

class FancyFontMapper;
class OstrelApp;

// The way from the engine into the game: the one component that makes the application, hands it every frame,
// and runs its routines. It stands on an object "AppProxy" in the first scene.
class AppProxy final : public Component {
 public:
  static void Describe(Type<AppProxy>& type);

  static Ref<AppProxy> Instance();  // null while there is none
  // Before the frames end, with a window that is put away or closed: what the player has changed reaches the server.
  static void SaveAndFinish();
  Ref<OstrelApp> App() const;
  Ref<FancyFontMapper> GetFancyFontMapper() const;  // that stands beside it

  // The platform opened the game with a link.
  void HandleOpenURL(const std::string& url);
  // The server has reset the player.
  void OnResetProfile();
  void UnlinkApp();

  void OnFirstFrame() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnPaused(bool paused) override;
  void OnDestroyed() override;

 private:
  void CreateApp();
  void FinishCreateApp();
  bool DefaultStateIsSet() const;
  // Called by plug-ins, by name.
  void IAPPluginCallback(const std::string& eventJSON);
  void PushNotificationsCallback(const std::string& jsonData);
  Routine HandOnPushToken(std::string token);

  // Set by the scene.
  std::string defaultState;

  std::unique_ptr<OstrelApp> _app;
  bool _didFinishInitializing = false;
};
