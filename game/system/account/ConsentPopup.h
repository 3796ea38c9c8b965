#pragma once

#include "game/ui/framework/tendrils/PopupBehaviour.h"
#include "json/Value.h"

// The common part of the two pop-ups about privacy: how they are queued, and that an answer counts only after
// the server has stored it.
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
  // Closes the pop-up with this id after the server has stored the answer. After a failure, the player can
  // try `again`. While the game starts, that question replaces the pop-up for a while.
  static void Tell(const std::string& popupGuid, const std::string& action, const Json::Value& body,
                   Action<> noted, Action<> again);
};
