#pragma once

#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Label;
class TextInput;
class Widget;
struct AllianceUserData;

// What the screens about alliances have in common.
namespace AllianceScreens {

std::string Localized(const std::string& error);  // takes a text id, or a plain text

// Title and button are text ids. Without a button, only the X closes the pop-up.
void Notice(const char* title, const std::string& body, const char* button = "tf_continue");
// Shows the server's reason. If that is no text for players, and `askAgain` is given, they can try again.
void RequestFailed(const std::string& error, const Action<>& askAgain = {},
                   const char* title = "tf_request_failed");
using Confirmed = Action<PopupBehaviour&>;  // must close the pop-up
void Confirm(const char* title, const std::string& body, Confirmed confirmed);

std::string Shortened(const std::string& text, int32_t longest);  // "A long na..."
// "12/30": how many characters have been typed, and how many are allowed.
void ShowCount(Label& label, const std::string& text, int32_t limit);
std::string MembersText(int32_t count);  // "12/30 members"
void ShowPlayer(const AllianceUserData& user, Widget& hero, Label& name, Label& level);
void SetEditable(TextInput& input, bool editable);

// Opens the screen's card about a player. From there, the player's teams can be loaded and shown.
void Inspect(Component& row, const std::string& userId, const std::string& name, const char* from);

// Adds a copy of a layout from Prefabs/UI/Alliance to the end of a list.
Ref<Object> AddRow(const char* layout, const Ref<Component>& list);
template <class T>
Ref<T> AddRow(const char* layout, const Ref<Component>& list) {
  return AddRow(layout, list)->Get<T>();
}

}  // namespace AllianceScreens
