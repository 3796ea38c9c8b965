#include "game/app/SystemPopups.h"

#include "game/app/LoggingManager.h"

namespace {

std::vector<SystemPopups::Popup> popups;
int32_t nextId = 1;

}  // namespace

int32_t SystemPopups::Queue(PopupRequest request) {
  for (const Popup& open : popups) {
    if (open.request.title == request.title && open.request.body == request.body) return open.id;
  }
  LoggingManager::Log("Pop-up: " + request.title + " - " + request.body);
  popups.push_back({nextId, std::move(request)});
  // later: PopupManager shows it, and its buttons call Press
  return nextId++;
}

void SystemPopups::Cancel(int32_t id) {
  std::erase_if(popups, [id](const Popup& popup) { return popup.id == id; });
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
  const PopupRequest request = std::move(popup->request);
  popups.erase(popup);
  if (answer == Answer::Ok) request.onOk();
  if (answer == Answer::Cancel) request.onCancel();
  request.onClosed();
}

void SystemPopups::Clear() {
  popups.clear();
}
