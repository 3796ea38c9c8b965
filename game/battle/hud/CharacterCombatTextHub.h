#pragma once

#include <deque>

#include "game/battle/hud/CombatHudElement.h"
#include "game/combat/view/CombatTextPlayer.h"
#include "game/ui/kit/floating/FloatingCombatTextController.h"

struct CombatantExecutionResultSnapshot;
struct ShownHealthData;
struct ShownTextEffectsData;

// Shows in numbers and words what happens to a combatant, one after the other, so that each can be read.
class CharacterCombatTextHub final : public CombatHudElement {
 public:
  static void Describe(Type<CharacterCombatTextHub>& type) { type.Base<CombatHudElement>(); }

  void OnFrame() override;

 private:
  struct TextEffectData {
    CombatText text;
    std::string colorConfigName;
    bool goWithPrevious = false;
  };

  void OnAttached(const Bearer& bearer) override;
  void OnCinematicStarted() override;

  void ShowHealthChange(const ShownHealthData& change);
  void HandleHeal(int32_t oldHealth, int32_t maximum, int32_t delta);
  void HandleDamage(int32_t oldHealth, const ShownHealthData& change);
  void ShowShieldChange(const ShownHealthData& change);
  void ShowResults(const ShownTextEffectsData& results);
  void ShowResult(const CombatantExecutionResultSnapshot& result);
  void QueueNumber(int32_t number, const char* color, CombatTextBehavior behavior);  // unless it is 0
  void QueueWord(std::string_view word, std::string_view color, CombatTextBehavior behavior,
                 bool goWithPrevious = false);

  Ref<class BattleModel> _battle;
  Ref<CombatTextPlayer> _textPlayer;
  std::unique_ptr<CombatTextManager> _textManager;
  int32_t _health = 0, _shields = 0;  // the last values that were reported
  double _lastTextEffectShownAt = 0;
  std::deque<TextEffectData> _queue;
};
