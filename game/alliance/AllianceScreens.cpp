#include "game/alliance/AllianceScreens.h"

#include "engine/base/Utf8.h"
#include "engine/content/Resources.h"
#include "engine/device/Culture.h"
#include "engine/objects/Layout.h"
#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/TextInput.h"
#include "game/alliance/AllianceController.h"
#include "game/cellar/Files.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/AllianceConfigManager.h"
#include "game/heroes/HeroLibraryUIController.h"
#include "game/hub/SkyholmState.h"
#include "game/profile/Profile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/cards/HeroPickerItemController.h"
#include "game/ui/kit/tooltips/InspectTooltipHub.h"
#include "json/Text.h"

namespace AllianceScreens {

std::string Localized(const std::string& error) {
  return error.find("tf_") == error.npos ? error : T(error);
}

void Notice(const char* title, const std::string& body, const char* button) {
  Helpers::QueueBasicPopup(T(title), body, *button ? T(button) : "");
}

// The error is empty if the connection was lost, which the player knows already. If the player has joined or
// lost an alliance in the meantime, this screen is wrong. It says so once, and leads home.
void RequestFailed(const std::string& error, const Action<>& askAgain, const char* title) {
  if (error.empty()) return;
  if (askAgain && error.find("tf_") == error.npos)
    return App().GetProfile().Services().askToRetry("request_refused", askAgain);
  const std::string reason = Localized(error);
  const bool isSentAway = reason == T("tf_alliance_not_yours");
  if (!isSentAway && reason != T("tf_alliance_player_already_in_an_alliance"))
    return Notice(title, reason, "");
  AllianceCacheProfile& alliance = App().GetAllianceController().GetAllianceCacheProfile();
  if (isSentAway && !alliance.IsInAlliance()) return;
  if (isSentAway) alliance.UpdateData(AllianceUserData());
  Helpers::QueueBasicPopup(T(title), reason, T("tf_okay"), &SkyholmState::ReturnToSkyholmUI);
}

void Confirm(const char* title, const std::string& body, Confirmed confirmed) {
  Helpers::QueueConfirmPopup({.title = T(title),
                              .body = body,
                              .okButton = T("tf_continue"),
                              .onOk = std::move(confirmed),
                              .cancelButton = T("tf_cancel"),
                              .onCancel = &PopupManager::ClosePopup,
                              .hasXButton = false,
                              .importance = PopupImportance::Action});
}

std::string Shortened(const std::string& text, int32_t longest) {
  constexpr std::string_view dots = "...";
  if (FirstLetters(text, longest) == text) return text;
  return FirstLetters(text, longest - static_cast<int32_t>(dots.size())).append(dots);
}

void ShowCount(Label& label, const std::string& text, int32_t limit) {
  label.SetText(std::to_string(Json::CountCharacters(text)) + "/" + std::to_string(limit));
}

std::string MembersText(int32_t count) {
  const int32_t most = App().GetAllianceConfigManager().allianceMaximumMembers;
  return std::to_string(count) + "/" + std::to_string(most) + " " + T("tf_members");
}

void ShowPlayer(const AllianceUserData& user, Widget& hero, Label& name, Label& level) {
  name.SetText(user.name);
  level.SetText(T("tf_herolevel_levelbar", {{"value", Culture::Format(user.level)}}));
  if (user.character) HeroPickerItemController::Place(Files::heroPrefab_70, hero, *user.character);
}

void SetEditable(TextInput& input, bool editable) {
  input.Owner().Get<BoxCollider>()->SetEnabled(editable);
}

// Opens the screen's card first, because a player who only wants to scroll may tap on a name by accident.
void Inspect(Component& row, const std::string& userId, const std::string& name, const char* from) {
  const Ref<InspectTooltipHub> card =
      row.Owner().GetInParents<UIElement>()->Owner().GetInTree<InspectTooltipHub>(true);
  const auto show = [](const std::shared_ptr<IProfile>& player) {
    App().GetHeroLibraryUIController().ShowSuperTeamInspect(player);
  };
  const auto ask = [card, userId, show] {
    App().GetProfile().PerformInspectProfile(userId, {card.Get(), show});
  };
  card->Setup(name, userId, from, {card.Get(), ask}, {}, {});
}

Ref<Object> AddRow(const char* layout, const Ref<Component>& list) {
  const Ref<Template> row = Resources::Load<Template>("Prefabs/UI/Alliance/" + std::string(layout));
  return FrameworkUIHelpers::InstantiateUIPrefabObject(row->Root(), list);
}

}  // namespace AllianceScreens
