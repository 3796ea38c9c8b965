#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Grid;

// The languages that have a chat, each with its flag.
class ChatLanguageHub final : public PopupBehaviour {
 public:
  static constexpr const char* UIKey = "chatlanguage.popup";
  static void Describe(Type<ChatLanguageHub>& type);
  static void Show(PopupImportance importance, Action<> onClose);

  void Setup(const PopupData& data, bool permanent) override;

 private:
  void AddLanguage(const std::string& language, bool isChosen);
  void OnClick(const std::string& language);

  Ref<Object> LanguageTemplate;
  Ref<Grid> LanguageGrid;
};
