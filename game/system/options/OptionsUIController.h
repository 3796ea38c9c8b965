#pragma once

#include "game/cellar/Listening.h"
#include "game/cellar/URLHandler.h"
#include "game/ui/framework/tendrils/PopupBehaviour.h"
#include "game/ui/kit/keyboard/TextEntryWrapper.h"

class Label;
class Toggle;
class Widget;

// The options: sound, graphics, the player's name, and buttons for everything else about the game itself.
// Each change takes effect at once, and is stored by the manager that it belongs to.
class OptionsUIController final : public PopupBehaviour {
 public:
  static constexpr std::string_view UIKey = "options";
  static void Describe(Type<OptionsUIController>& type);

  static void Show(const URLHandler::Arguments& args = {},
                   PopupImportance importance = PopupImportance::Notification, Action<> onClosed = {});

  void Setup(const PopupData& data, bool permanent) override;
  void OnEnter(int32_t direction, const std::any& param) override;
  using PopupBehaviour::OnExit;
  void OnExit(int32_t direction) override;
  void OnFrame() override;

  // --- bound to the buttons in the layout
  void OnMusicToggle();
  void OnSoundToggle();
  void OnEditNameButtonClicked();
  void OnGooglePlayButtonClicked();
  void OnGDPRClick();
  void OnSupportClicked();
  void OnFAQClicked();
  void OnEULAClicked();
  void OnLootBoxComplianceClicked();
  void OnQualityClicked();
  void OnLanguageClicked();  // for the chat (alliance/chat/ChatLanguageHub.cpp)
  void OnAboutClicked();

 private:
  void ShowName();
  void ShowQuality();
  void ShowLanguage();  // in the same file
  void OnProfileRenamed(const std::string& name);

  Ref<Toggle> musicToggle, soundToggle;
  Ref<Label> _profileNameLabel, debugInfo, GooglePlaySignInText, qualityText, LanguageText;
  Ref<Widget> GDPRContainer, faqButton, eulaButton, lootBoxButton;  // hidden if they have no link

  PopupImportance _importance = PopupImportance::Notification;
  std::unique_ptr<TextEntryWrapper> _textEntryWrapper;  // while the player types the name
  Listening _heard;
};
