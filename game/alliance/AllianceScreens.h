#pragma once

#include "game/common/App.h"
#include "game/common/FrameworkUIHelpers.h"
#include "game/ui/framework/tendrils/PopupBehaviour.h"

class Label;
class TextInput;
class Widget;
struct AllianceUserData;

// What the screens of alliances have in common.
namespace AllianceScreens {

std::string Localized(const std::string& error);  // an id of a text, or a text as it stands

// Texts are ids. Without a button text only the X closes it.
void Notice(const char* title, const std::string& body, const char* button = "tf_continue");
// Says why, in the server's words. What has no reason for players may pass: then the screen may ask again.
void RequestFailed(const std::string& error, const Action<>& askAgain = {},
                   const char* title = "tf_request_failed");
using Confirmed = Action<PopupBehaviour&>;  // closes the pop-up
void Confirm(const char* title, const std::string& body, Confirmed confirmed);

std::string Shortened(const std::string& text, int32_t longest);  // "A long na..."
// "12/30", for as much as has been typed.
void ShowCount(Label& label, const std::string& text, int32_t limit);
std::string MembersText(int32_t count);  // "12/30 members"
void ShowPlayer(const AllianceUserData& user, Widget& hero, Label& name, Label& level);
void SetEditable(TextInput& input, bool editable);

// Asks the server for another player, and shows the teams if the row is still there.
void Inspect(Component& row, const std::string& userId, const std::string& name, const char* from);

// A copy of a layout below Prefabs/UI/Alliance, as the last one of a list.
Ref<Object> AddRow(const char* layout, const Ref<Component>& list);
template <class T>
Ref<T> AddRow(const char* layout, const Ref<Component>& list) {
  return AddRow(layout, list)->Get<T>();
}

}  // namespace AllianceScreens
