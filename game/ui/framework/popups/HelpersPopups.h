#pragma once

#include "engine/base/Query.h"
#include "game/ui/framework/popups/PopupQuestion.h"

// Pop-ups. Pass texts, not text ids. Functions that queue a pop-up return its id.
namespace Helpers {

using PopupAction = Action<PopupBehaviour&>;

// Without a text there is no button.
std::string QueueBasicPopup(const std::string& title, const std::string& description,
                            const std::string& buttonText = "", Action<> onClosed = {},
                            bool allowClose = true, PopupImportance importance = PopupImportance::Normal,
                            bool showXButton = true, const std::string& uiGroupIdentifier = "",
                            LayerIndex uiLayer = UILayerEnums::ConfirmationLayer, float displaceZ = 0,
                            bool showUserID = false);
std::string QueueImportantPopup(const std::string& title, const std::string& description,
                                const std::string& okButtonText, Action<> onClosed, bool showXButton = true,
                                const std::string& uiGroupIdentifier = "");
std::string PrecreateBasicPopup(const std::string& title, const std::string& description,
                                const std::string& buttonText = "", Action<> onClosed = {},
                                bool allowClose = true, PopupImportance importance = PopupImportance::Normal);
std::string PrecreateImportantPopup(const std::string& title, const std::string& description,
                                    const std::string& okButtonText, Action<> onClosed);
std::string QueueConfirmPopup(PopupQuestion question);
std::string QueueErrorPopup(PopupQuestion question);
// An invisible pop-up: the action runs when its turn comes, and closes it when it is done.
std::string QueueActionPopup(PopupAction action, bool blockInput = false,
                             PopupImportance importance = PopupImportance::Action, Action<> onClosed = {},
                             const std::string& uiGroupIdentifier = "");
std::string QueueActionPopup(Query<Routine(PopupBehaviour&)> action, bool autoCloseAtEnd = true,
                             bool blockInput = false, PopupImportance importance = PopupImportance::Action,
                             const std::string& uiGroupIdentifier = "");

// Both restart the game, no matter how they are closed.
void ShowOOSPopup(const std::optional<std::string>& optionalText = {});
void NeedRelaunchPopup();
// If the player cannot cancel, onClick runs no matter how it is closed.
void ShowRetryErrorPopup(const std::string& errorLocalizationString, Action<> onClick,
                         bool allowCancel = true, Action<> onCancel = {});

}  // namespace Helpers
