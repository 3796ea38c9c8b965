#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Listening.h"

class CombatantInstance;
class Label;
class MoveModel;
class SmartUITexture;

// In a corner of the battle: the passive moves of the combatant whose turn it is. Holding one of the pictures
// shows its description until the finger lifts. After a tap, it stays until the next touch.
class CharacterStatusEffectHub final : public Component {
 public:
  static void Describe(Type<CharacterStatusEffectHub>& type);

  void OnCreated() override;
  void OnFrame() override;

 private:
  void Listen(EventManager& events);
  void AttachToCombatant(CombatantInstance& combatant);
  void ShowPassive(SmartUITexture& slot, const MoveModel& move, const CombatantInstance& combatant);
  void SetVisible(bool visible, bool force = false);

  std::vector<Ref<SmartUITexture>> statusIcons;
  Ref<Object> statusExtra, Popup;
  Ref<Label> PopupTitle, PopupDescription;

  std::string _combatantId;
  double _toldAt = 0;
  Listening _heard;
};
