#pragma once

#include <deque>

#include "game/cellar/Listening.h"
#include "game/ui/framework/tendrils/PopupNode.h"
#include "json/PriorityQueue.h"

// Shows pop-ups one at a time, the most important first. Queueing and closing take effect at its next update,
// in the order of the calls.
class PopupsTendril final : public Tendril {
 public:
  struct DisplayStatusChangedData {
    std::string tendrilId;
    bool displaying;
  };
  // Events that close the current pop-up of one tendril (of all for ""), or the pop-up with this id.
  static constexpr EventName<std::string> DISMISS_CURRENT_POPUP_EVENT{"PopupsTendril_DismissCurrentPopup"};
  static constexpr EventName<std::string> DISMISS_POPUP_WITH_ID_EVENT{"PopupsTendril_DismissPopupWithId"};
  // Events that this triggers, with the pop-up's id.
  static constexpr EventName<std::string> FIRST_POPUP_SHOWN_EVENT{"PopupsTendril_FirstPopupShown"};
  static constexpr EventName<std::string> LAST_POPUP_CLOSED_EVENT{"PopupsTendril_LastPopupClosed"};
  static constexpr EventName<DisplayStatusChangedData> DISPLAY_STATUS_CHANGED_EVENT{
      "PopupsTendril_DisplayStatusChanged"};

  void Setup(const std::string& tendrilId, Ref<TendrilCollection> collection, UIManager& uiManager,
             UIElementsManager& elementsManager) override;
  void SetMaximumQueuedPopups(int32_t maximum) { _maximumQueuedPopups = maximum; }

  // Returns the pop-up's id at once.
  std::string Queue(const std::string& prefabId, PopupData data, LayerIndex layer, int32_t importance,
                    Action<> onClosed);
  std::string Precreate(const std::string& prefabId, PopupData data, LayerIndex layer, int32_t importance,
                        Action<> onClosed);
  bool QueuePrecreated(const std::string& popupGuid);
  void Close(const std::string& popupGuid);

  // No other pop-up is shown while a token is held.
  std::string Block(bool requeueCurrentPopup);
  // "" if the token was released, otherwise the token.
  std::string Unblock(const std::string& token);
  bool IsBlocked() const { return !IsActive() || !_blockTokens.empty(); }
  bool IsDisplayingPopup() const { return _currentPopup != nullptr; }

  int32_t Count() const override;
  void OnUpdate() override;
  void OnBack() override;
  void Teardown() override;
  bool HasElementWithId(const std::string& panelId) const override;

 private:
  using Node = std::shared_ptr<PopupNode>;

  PopupNode::OnClosed CreateOnClosedPassthru(Action<> onClosed);
  Node MakeNode(const std::string& prefabId, PopupData data, LayerIndex layer, int32_t importance,
                Action<> onClosed);
  void QueueNode(const Node& node);
  void PresentOrStore(Node node);
  void Store(Node node);
  void CloseCurrent(const std::string& tendrilId);
  void CloseNow(const std::string& popupGuid);
  void Pump();
  void Present(Node node);

  PriorityQueue<Node> _popupQueue;  // closed ones stay until their place is needed or their turn comes
  int32_t _numDeadPopupsInQueue = 0;
  std::map<std::string, Node> _precreatedPopups;
  std::vector<Node> _announced;  // queued, but their commands have not run yet
  int32_t _maximumQueuedPopups = 10;
  Node _currentPopup;
  std::deque<std::function<void()>> _commandQueue;
  bool _wasShowingPopups = false;
  std::vector<std::string> _blockTokens;
  Listening _heard;
};
