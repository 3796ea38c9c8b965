#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"
#include "json/Value.h"

// What the two pop-ups about the player's privacy share: how they are queued, and that an answer counts only
// once the server has noted it.
class ConsentPopup : public PopupBehaviour {
 public:
  using Args = std::vector<std::pair<std::string, std::string>>;
  struct OptionsUIData final : IPopupData {
    ConsentPopup::Args Args;
    PopupImportance Importance = PopupImportance::Normal;
  };

  static void Describe(Type<ConsentPopup>& type) { type.Base<PopupBehaviour>(); }

 protected:
  static void Queue(std::string_view uiKey, Args args, PopupImportance importance, Action<> onClosed);
  // Closes the pop-up of that id once the server has noted it. After a failure the player is offered to try
  // `again`; during the start, that question takes the pop-up's place for a while.
  static void Tell(const std::string& popupGuid, const std::string& action, const Json::Value& body,
                   Action<> noted, Action<> again);
};
