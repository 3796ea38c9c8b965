#pragma once

// The choreographies that the battle's code uses by name. Any figure can play them.
namespace CommonChoreographies {

constexpr const char* BeamInAttacker = "beam_in_attacker";  // attackers only need it when they are revived
constexpr const char* BeamInDefender = "beam_in_defender";
constexpr const char* BeamOutAttacker = "beam_out_attacker";
constexpr const char* BeamOutDefender = "beam_out_defender";
constexpr const char* DeathAttacker = "death_attacker";
constexpr const char* DeathDefender = "death_defender";
constexpr const char* Victory = "cheer";
constexpr const char* ApplyDamage = "apply_damage";  // never played: the targets' new state is shown at once

constexpr const char* All[] = {BeamInAttacker, BeamInDefender, BeamOutAttacker, BeamOutDefender,
                               DeathAttacker,  DeathDefender,  Victory};

}  // namespace CommonChoreographies
