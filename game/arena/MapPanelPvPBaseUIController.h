#pragma once

#include "game/cellar/Event.h"
#include "game/ui/framework/UIElement.h"

class BattleInstance;
class BattlePreviewInstance;
class Grid;
class Label;
class PvPNodeInstance;
class ScriptedBattlePrototype;

// The base of the panels for nodes where players fight each other: the player's team that holds the node, the
// possible rewards, and the button for a retreat.
class MapPanelPvPBaseUIController : public UIElement, public IEventListener {
 public:
  static void Describe(Type<MapPanelPvPBaseUIController>& type);

  virtual void Setup(const std::string& mapId, const std::string& nodeId,
                     const std::vector<std::string>& battles);
  bool HandleEvent(const IEvent&) override { return false; }  // "RetreatNode", once the player has retreated
  virtual void OnPvPBattlePreview() {}

  const std::shared_ptr<PvPNodeInstance>& PvPNode() const { return _pvpNode; }  // null if nobody holds it
  void OnRetreat();                                                             // asks for confirmation first
  void OnRetreatConfirmed();

  using UIElement::OnExit;
  void OnExit(int32_t direction) override;

 protected:
  Ref<Label> titleLabel;
  std::shared_ptr<const BattlePreviewInstance> _currentBattlePreview;

  // --- used only by tests so far
  void SetupTitle(const ScriptedBattlePrototype& battle);
  void SetupDefendingTeam(Grid& grid, int32_t superteamIndex) const;
  void PreviewConquest();
  void PreviewBattle(const BattleInstance& battle);

 private:
  void OnPreviewBattleSuccess(const std::shared_ptr<const BattlePreviewInstance>& preview);

  std::string _campaignId, _mapId, _nodeId, _trackingId;
  std::shared_ptr<PvPNodeInstance> _pvpNode;
};
