#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Listening.h"

class CombatantInstance;
class Label;
class MoveModel;
class SmartUITexture;

// In a corner of the battle: what the combatant whose turn it is does by itself. A finger on one of the
// pictures tells of it: while it rests there, and after a tap until the next touch.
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
