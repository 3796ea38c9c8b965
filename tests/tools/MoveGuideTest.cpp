#include <gtest/gtest.h>

#include "tools/check/MoveGuide.h"

namespace {

TEST(MoveGuide, TellsWhatEachFieldTakes) {
  const std::string guide = MoveGuide();
  for (const char* part : {
           "MoveModel\n  DisplayStatusEffectIcon: true or false\n  Icon: sprite, by its id\n",
           "  AIAbilityId: AIAbility, by its id\n",
           "  Synergy: synergy, by its id\n",
           "  ChoreographyId: staging, by its id\n",
           "  Abilities: a list; each is a CombatAbility\n",
           "CombatAbility of the Type ApplyModifierAbility\n  Modifier: a Modifier\n  ModifierLifecycle: an "
           "object\n",
           "  ModifierType: the Type of a Modifier\n",
           "  ApplyTo (apply stolen modifiers to): AbilityTargetType\n",
           "Lifecycle of the Type TickLifecycle\n  Ticks: a whole number\n",
           "\nStatScoringType: None, Flat, Percent\n",
           "\nAdjustmentActionType: Subtraction, None, Addition\n",
       })
    EXPECT_NE(guide.find(part), guide.npos) << part << "\nis not in\n" << guide;
}

}  // namespace
