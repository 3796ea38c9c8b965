#pragma once

#include "game/cellar/RuleEnums.h"
#include "game/data/tables/IStaticData.h"

constexpr int32_t specialActionCount = 8;

// A number for each kind of move that an AI chooses from: Basic to Epic, then the specials.
template <class T>
using PerMoveKind = std::array<T, 4 + specialActionCount>;

// The kinds that make sense in this turn.
using AIProfileMask = PerMoveKind<bool>;

// Which entry of a profile is meant.
enum class AISet : int32_t { Basic };

struct AIProfileResultData {
  AbilityMoveType moveType = AbilityMoveType::Basic;
  bool optimal = false;  // aim at the best target, not at any
};

// How the characters of the AI like to fight: by profile, how much weight each kind of move has.
class AIProfileData : public IStaticData {
 public:
  struct AIProfileEntry {
    PerMoveKind<int64_t> weights{};
    int64_t optimal = 0;  // in 99 cases
  };

  // An object of profiles. Each is a list of entries, one for each set; an entry lists the weights,
  // then Optimal.
  void ReloadData(const Json::Value& jsonRoot) override;
  void Teardown() override { _aiProfileTable.clear(); }

  std::vector<std::string> MemberNames() const;
  const std::vector<AIProfileEntry>* GetAIProfileEntryListByName(std::string_view name) const;  // or null

  // Chance comes from the engine's general generator. A profile that is not there attacks plainly.
  AIProfileResultData EvaluateAIProfile(std::string_view name, AISet aiSet, const AIProfileMask& mask) const;

 private:
  Json::OrderedMap<std::vector<AIProfileEntry>> _aiProfileTable;
};
