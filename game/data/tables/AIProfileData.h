#pragma once

#include "game/cellar/RuleEnums.h"
#include "game/data/tables/IStaticData.h"

constexpr int32_t specialActionCount = 8;

// One value for each kind of move that the AI can choose: Basic to Epic, then the specials.
template <class T>
using PerMoveKind = std::array<T, 4 + specialActionCount>;

// Which kinds are possible in this turn.
using AIProfileMask = PerMoveKind<bool>;

// Which entry of a profile to use.
enum class AISet : int32_t { Basic };

struct AIProfileResultData {
  AbilityMoveType moveType = AbilityMoveType::Basic;
  bool optimal = false;  // aims at the best target, not at any
};

// The fighting styles of characters that the AI controls: how often a profile chooses each kind of move.
class AIProfileData : public IStaticData {
 public:
  struct AIProfileEntry {
    PerMoveKind<int64_t> weights{};
    int64_t optimal = 0;  // in how many of 99 cases it aims at the best target
  };

  // The file is an object of profiles. Each is a list with one entry for each set. An entry lists the
  // weights, and then Optimal.
  void ReloadData(const Json::Value& jsonRoot) override;
  void Teardown() override { _aiProfileTable.clear(); }

  std::vector<std::string> MemberNames() const;
  const std::vector<AIProfileEntry>* GetAIProfileEntryListByName(std::string_view name) const;  // or null

  // Uses the engine's general random numbers. An unknown profile makes a basic attack.
  AIProfileResultData EvaluateAIProfile(std::string_view name, AISet aiSet, const AIProfileMask& mask) const;

 private:
  Json::OrderedMap<std::vector<AIProfileEntry>> _aiProfileTable;
};
