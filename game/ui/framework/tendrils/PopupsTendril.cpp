#include "game/ui/framework/tendrils/PopupsTendril.h"

#include "engine/base/Log.h"
#include "game/cellar/Guid.h"
#include "game/common/OstrelApp.h"
#include "game/data/config/GlobalConfigManager.h"
#include "game/ui/framework/UIManager.h"

void PopupsTendril::Setup(const std::string& tendrilId, Ref<TendrilCollection> collection,
                          UIManager& uiManager, UIElementsManager& elementsManager) {
  Tendril::Setup(tendrilId, std::move(collection), uiManager, elementsManager);
  if (const Ref<OstrelApp> app = OstrelApp::Instance())
    _maximumQueuedPopups = app->GetGlobalConfig().maximumQueuedPopups;
  _heard.On(uiManager.Events(), DISMISS_CURRENT_POPUP_EVENT, {this, &PopupsTendril::CloseCurrent});
  _heard.On(uiManager.Events(), DISMISS_POPUP_WITH_ID_EVENT, {this, &PopupsTendril::Close});
}

// --- queueing

PopupsTendril::Node PopupsTendril::MakeNode(const std::string& prefabId, PopupData data, LayerIndex layer,
                                            int32_t importance, Action<> onClosed) {
  return std::make_shared<PopupNode>(prefabId, std::move(data), layer, importance,
                                     CreateOnClosedPassthru(std::move(onClosed)));
}

std::string PopupsTendril::Queue(const std::string& prefabId, PopupData data, LayerIndex layer,
                                 int32_t importance, Action<> onClosed) {
  const Node node = MakeNode(prefabId, std::move(data), layer, importance, std::move(onClosed));
  QueueNode(node);
  return node->Guid();
}

void PopupsTendril::QueueNode(const Node& node) {
  _announced.push_back(node);
  _commandQueue.emplace_back([this, node] {
    std::erase(_announced, node);
    PresentOrStore(node);
  });
}

std::string PopupsTendril::Precreate(const std::string& prefabId, PopupData data, LayerIndex layer,
                                     int32_t importance, Action<> onClosed) {
  const Node node = MakeNode(prefabId, std::move(data), layer, importance, std::move(onClosed));
  _precreatedPopups[node->Guid()] = node;
  return node->Guid();
}

bool PopupsTendril::QueuePrecreated(const std::string& popupGuid) {
  const auto precreated = _precreatedPopups.extract(popupGuid);
  if (!precreated.empty()) QueueNode(precreated.mapped());
  return !precreated.empty();
}

void PopupsTendril::PresentOrStore(Node node) {
  if (!_currentPopup && !IsBlocked()) {
    Present(node);
    if (_uiManager && !node->IsDead())
      _uiManager->Events().TriggerEvent(FIRST_POPUP_SHOWN_EVENT, node->Guid());
    return;
  }
  if (_currentPopup && node->CompareTo(*_currentPopup) < 0) {
    // The less important one returns to the queue without being closed.
    std::swap(node, _currentPopup);
    node->Teardown(_elementsManager, false);
    Present(_currentPopup);
  }
  Store(std::move(node));
}

void PopupsTendril::Store(Node node) {
  const std::vector<Node>& queued = _popupQueue.GetRawData();
  if (_numDeadPopupsInQueue == 0 && _popupQueue.Count() < _maximumQueuedPopups)
    return _popupQueue.Enqueue(node);

  if (_numDeadPopupsInQueue > 0) {
    const auto dead = std::ranges::find_if(queued, [](const Node& other) { return other->IsDead(); });
    --_numDeadPopupsInQueue;
    return _popupQueue.Replace(static_cast<int32_t>(dead - queued.begin()), std::move(node));
  }

  // The queue is full, so the least important pop-up is closed. That may be the new one.
  Node least = node;
  int32_t place = -1;
  for (int32_t i = 0; i < _popupQueue.Count(); ++i) {
    if (queued[i]->CompareTo(*least) <= 0) continue;
    least = queued[i];
    place = i;
  }
  if (place >= 0) _popupQueue.Replace(place, std::move(node));
  least->Teardown(_elementsManager, true);
}

void PopupsTendril::Present(Node node) {
  _currentPopup = node;
  node->Present(*_uiManager, this, *_elementsManager);
}

// If no pop-up is shown, shows the most important one that is waiting.
void PopupsTendril::Pump() {
  while (!_popupQueue.Empty() && !_currentPopup) {
    const Node next = _popupQueue.Dequeue();
    if (next->IsDead()) {
      --_numDeadPopupsInQueue;
    } else {
      Present(next);
    }
  }
}

// --- closing

PopupNode::OnClosed PopupsTendril::CreateOnClosedPassthru(Action<> onClosed) {
  const Ref<PopupsTendril> self = this;
  return PopupNode::OnClosed([self, onClosed](PopupNode& dying) {
    if (self && (!self->_currentPopup || self->_currentPopup.get() == &dying)) {
      self->_currentPopup = nullptr;
      if (!self->IsBlocked()) self->_commandQueue.emplace_back([self] { self->Pump(); });
    }
    Guarded(onClosed, [&] { return "the close action of the pop-up " + dying.PrefabId(); });
    if (!self || !self->_uiManager || self->_currentPopup) return;
    if (std::ranges::all_of(self->_popupQueue.GetRawData(), &PopupNode::IsDead))
      self->_uiManager->Events().TriggerEvent(LAST_POPUP_CLOSED_EVENT, dying.Guid());
  });
}

void PopupsTendril::Close(const std::string& popupGuid) {
  if (popupGuid.empty()) return;
  if (IsBlocked()) return CloseNow(popupGuid);
  _commandQueue.emplace_back([this, popupGuid] { CloseNow(popupGuid); });
}

// The id is that of one tendril, or "" for all.
void PopupsTendril::CloseCurrent(const std::string& tendrilId) {
  if (_currentPopup && (tendrilId.empty() || tendrilId == Id())) Close(_currentPopup->Guid());
}

void PopupsTendril::CloseNow(const std::string& popupGuid) {
  if (_currentPopup && _currentPopup->Guid() == popupGuid) {
    const Node current = _currentPopup;
    return current->Teardown(_elementsManager, true);
  }
  if (const auto precreated = _precreatedPopups.extract(popupGuid); !precreated.empty()) {
    return precreated.mapped()->Teardown(_elementsManager, true);
  }
  const std::vector<Node>& queued = _popupQueue.GetRawData();
  const auto found = std::ranges::find_if(
      queued, [&](const Node& node) { return node->Guid() == popupGuid && !node->IsDead(); });
  if (found == queued.end()) return;
  const Node node = *found;
  ++_numDeadPopupsInQueue;
  node->Teardown(_elementsManager, true);
}

// --- blocking

std::string PopupsTendril::Block(bool requeueCurrentPopup) {
  _blockTokens.push_back(NewGuid());
  if (requeueCurrentPopup && _currentPopup) _currentPopup->Teardown(_elementsManager, false);
  return _blockTokens.back();
}

std::string PopupsTendril::Unblock(const std::string& token) {
  if (std::erase(_blockTokens, token) == 0) return token;
  if (IsBlocked()) return "";
  if (!_currentPopup) {
    _commandQueue.emplace_back([this] { Pump(); });
  } else if (!_currentPopup->IsInstantiated()) {
    Present(_currentPopup);
  }
  return "";
}

// --- every frame

void PopupsTendril::OnUpdate() {
  if (!IsActive()) return;
  while (!IsBlocked() && !_commandQueue.empty()) {
    const std::function<void()> command = std::move(_commandQueue.front());
    _commandQueue.pop_front();
    command();
  }
  const bool showing = _currentPopup != nullptr;
  if (std::exchange(_wasShowingPopups, showing) != showing && _uiManager) {
    _uiManager->Events().TriggerEvent(DISPLAY_STATUS_CHANGED_EVENT, {Id(), showing});
  }
}

void PopupsTendril::OnBack() {
  if (_currentPopup) _currentPopup->OnBack();
}

int32_t PopupsTendril::Count() const {
  return (_currentPopup ? 1 : 0) + _popupQueue.Count() - _numDeadPopupsInQueue;
}

bool PopupsTendril::HasElementWithId(const std::string& panelId) const {
  if (_currentPopup && _currentPopup->PrefabId() == panelId) return true;
  return std::ranges::any_of(_popupQueue.GetRawData(),
                             [&](const Node& node) { return node->PrefabId() == panelId; });
}

void PopupsTendril::Teardown() {
  if (!IsActive()) return;
  _heard.End();
  _commandQueue.clear();
  std::vector<Node> all;
  if (_currentPopup) all.push_back(_currentPopup);
  std::ranges::copy(_popupQueue.GetRawData(), std::back_inserter(all));
  std::ranges::copy(_announced, std::back_inserter(all));
  for (const auto& [id, node] : _precreatedPopups) all.push_back(node);
  for (const Node& node : all) node->Teardown(_elementsManager, true);
  _precreatedPopups.clear();
  _announced.clear();
  _popupQueue.Clear();
  _commandQueue.clear();
  Tendril::Teardown();
}
