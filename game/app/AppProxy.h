#pragma once

#include "engine/content/Asset.h"
#include "engine/objects/Component.h"

class FancyFontMapper;
class OstrelApp;

// Connects the engine to the game: this component makes the application, updates it in every frame, and runs
// its routines. It is on an object "AppProxy" in the first scene.
class AppProxy final : public Component {
 public:
  static void Describe(Type<AppProxy>& type);

  static Ref<AppProxy> Instance();  // null while there is none
  // Sends the player's unsaved changes to the server, before a minimized or closed window stops the frames.
  static void SaveAndFinish();
  Ref<OstrelApp> App() const;
  Ref<FancyFontMapper> GetFancyFontMapper() const;  // on the same object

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
