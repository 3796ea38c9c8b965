#include "game/ui/framework/popups/SystemPopups.h"

#include "game/cellar/LoggingManager.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/BasicPopupHub.h"
#include "game/ui/framework/popups/GenericConfirmController.h"
#include "game/ui/framework/tendrils/PopupManager.h"

namespace {

using Answer = SystemPopups::Answer;
using Popup = SystemPopups::Popup;

std::vector<Popup> popups;
int32_t nextId = 1;
Ref<PopupManager> screen;

Action<PopupBehaviour&> Button(int32_t id, Answer answer) {
  return [id, answer](PopupBehaviour&) { SystemPopups::Press(id, answer); };
}

PopupData Notice(int32_t id, const PopupRequest& request) {
  const auto data = std::make_shared<BasicPopupData>();
  data->title = request.title;
  data->content = request.body;
  data->buttonLabel = request.okButton;
  data->onClickButton = Button(id, Answer::Ok);
  data->hideCloseButton = true;
  data->showXButton = request.xButton;
  data->showUserId = request.showUserID;
  return data;
}

PopupData Question(int32_t id, const PopupRequest& request) {
  return std::make_shared<GenericConfirmData>(PopupQuestion{.title = request.title,
                                                            .body = request.body,
                                                            .okButton = request.okButton,
                                                            .onOk = Button(id, Answer::Ok),
                                                            .cancelButton = request.cancelButton,
                                                            .onCancel = Button(id, Answer::Cancel),
                                                            .hasXButton = request.xButton});
}

std::string_view LayoutOf(const PopupRequest& request) {
  if (request.cancelButton.empty()) return BasicPopupHub::UIKey;
  return request.looksLikeError ? GenericConfirmController::ErrorUIKey : GenericConfirmController::UIKey;
}

void Show(Popup& popup) {
  if (!screen) return;
  const PopupRequest& request = popup.request;
  const PopupData data = (request.cancelButton.empty() ? Notice : Question)(popup.id, request);
  // If the pop-up has been shown again since then, its id has changed, and it is still open.
  const auto guid = std::make_shared<std::string>();
  const auto closed = [guid] {
    const auto open = std::ranges::find(popups, *guid, &Popup::guid);
    if (open != popups.end()) SystemPopups::Press(open->id, Answer::Close);
  };
  *guid = screen->QueuePopup(LayoutOf(request), data, UILayerEnums::ErrorLayer, request.importance, closed,
                             false, "", true);
  popup.guid = *guid;
}

void Hide(Popup& popup) {
  if (screen && !popup.guid.empty()) screen->CancelPopup(std::exchange(popup.guid, ""));
}

// Removes it from the list and from the screen. Returns all requests that wait for its answer.
std::vector<PopupRequest> Take(int32_t id) {
  const auto place = std::ranges::find(popups, id, &Popup::id);
  if (place == popups.end()) return {};
  Popup popup = std::move(*place);
  popups.erase(place);
  Hide(popup);
  popup.joined.insert(popup.joined.begin(), std::move(popup.request));
  return std::move(popup.joined);
}

void Join(Popup& popup, PopupRequest request) {
  const auto doesTheSame = [&](const PopupRequest& other) {
    return other.onOk == request.onOk && other.onCancel == request.onCancel &&
           other.onClosed == request.onClosed;
  };
  if (doesTheSame(popup.request) || std::ranges::any_of(popup.joined, doesTheSame)) return;
  popup.joined.push_back(std::move(request));
}

}  // namespace

void SystemPopups::ShowOn(PopupManager& manager) {
  for (Popup& popup : popups) Hide(popup);
  screen = &manager;
  for (Popup& popup : popups) Show(popup);
}

void SystemPopups::Clear() {
  screen = nullptr;
  popups.clear();
}

int32_t SystemPopups::Queue(PopupRequest request) {
  for (Popup& open : popups) {
    if (open.request.title != request.title || open.request.body != request.body) continue;
    Join(open, std::move(request));
    return open.id;
  }
  LoggingManager::Log("Pop-up: " + request.title + " - " + request.body);
  Show(popups.emplace_back(nextId++, std::move(request)));
  return popups.back().id;
}

void SystemPopups::Cancel(int32_t id) {
  Take(id);
}

void SystemPopups::Press(int32_t id, Answer answer) {
  for (const PopupRequest& request : Take(id)) {
    if (answer == Answer::Ok) request.onOk();
    if (answer == Answer::Cancel) request.onCancel();
    request.onClosed();
  }
}

bool SystemPopups::IsOpen(int32_t id) {
  return std::ranges::find(popups, id, &Popup::id) != popups.end();
}

const std::vector<Popup>& SystemPopups::Open() {
  return popups;
}
