#include "game/app/SystemPopups.h"

#include "game/app/LoggingManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/GenericConfirmController.h"
#include "game/ui/framework/tendrils/PopupManager.h"

namespace {

std::vector<SystemPopups::Popup> popups;
int32_t nextId = 1;
Ref<PopupManager> screen;

// Over whatever screens there are, so that none of them takes it along when it goes.
std::string Show(int32_t id, const PopupRequest& request) {
  if (!screen) return "";
  const auto answer = [id](SystemPopups::Answer answer) {
    return [id, answer](PopupBehaviour&) { SystemPopups::Press(id, answer); };
  };
  const bool canCancel = !request.cancelButton.empty();
  const auto data = std::make_shared<GenericConfirmData>(
      request.title, request.body, answer(SystemPopups::Answer::Ok), request.okButton,
      answer(canCancel ? SystemPopups::Answer::Cancel : SystemPopups::Answer::Close), request.cancelButton,
      request.xButton, canCancel);
  const bool isError = request.layer == PopupRequest::ErrorLayer;
  return screen->QueuePopup(
      isError ? GenericConfirmController::ErrorUIKey : GenericConfirmController::UIKey, data, request.layer,
      PopupImportance{request.importance}, [id] { SystemPopups::Press(id, SystemPopups::Answer::Close); },
      false, "", true);
}

void Hide(const SystemPopups::Popup& popup) {
  if (screen && !popup.guid.empty()) screen->CancelPopup(popup.guid);
}

}  // namespace

void SystemPopups::ShowOn(PopupManager& manager) {
  screen = &manager;
  for (Popup& popup : popups) popup.guid = Show(popup.id, popup.request);
}

int32_t SystemPopups::Queue(PopupRequest request) {
  for (const Popup& open : popups) {
    if (open.request.title == request.title && open.request.body == request.body) return open.id;
  }
  LoggingManager::Log("Pop-up: " + request.title + " - " + request.body);
  const int32_t id = nextId++;
  std::string guid = Show(id, request);
  popups.push_back({id, std::move(request), std::move(guid)});
  return id;
}

void SystemPopups::Cancel(int32_t id) {
  const auto popup = std::ranges::find(popups, id, &Popup::id);
  if (popup == popups.end()) return;
  const Popup cancelled = std::move(*popup);
  popups.erase(popup);
  Hide(cancelled);
}

bool SystemPopups::IsOpen(int32_t id) {
  return std::ranges::find(popups, id, &Popup::id) != popups.end();
}

const std::vector<SystemPopups::Popup>& SystemPopups::Open() {
  return popups;
}

void SystemPopups::Press(int32_t id, Answer answer) {
  const auto popup = std::ranges::find(popups, id, &Popup::id);
  if (popup == popups.end()) return;
  const Popup answered = std::move(*popup);
  popups.erase(popup);
  Hide(answered);
  if (answer == Answer::Ok) answered.request.onOk();
  if (answer == Answer::Cancel) answered.request.onCancel();
  answered.request.onClosed();
}

void SystemPopups::Clear() {
  screen = nullptr;
  popups.clear();
}
