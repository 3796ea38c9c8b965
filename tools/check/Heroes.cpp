#include "tools/check/ContentReading.h"

// Checks that heroes fit into their pages on the screen, and that they can reach what is written for them.
namespace {

constexpr int32_t costsOfAStep = 2, materialsOfAPiece = 2, statsOfAPiece = 3, movesOfAHero = 3,
                  piecesOfAHero = 4;

void CheckSteps(ContentReading& content, const Json::Value& move) {
  for (const char* track : {"CommonUpgrades", "AscensionUpgrades"}) {
    content.In(move, track, [&](const Json::Value& steps) {
      content.Each(steps, [&](const Json::Value& step) {
        const int32_t costs = step["MaterialCosts"].Size() + (step["AscendedPointsCost"].AsInt() > 0 ? 1 : 0);
        content.Expect(costs <= costsOfAStep, "a step shows no more than " + std::to_string(costsOfAStep) +
                                                  " costs besides its price");
        content.Expect(step["CurrencyCosts"].Size() <= 1, "a step has one price");
      });
    });
  }
}

// A legend with the highest prestige must be able to take every golden step.
void CheckTalentPoints(ContentReading& content, const std::map<std::string, int32_t>& needed) {
  const Json::Value points = content.OpenFile("server/TalentPoints.json");
  const int32_t given = points["Legend"].AsInt() +
                        content.Table("PrestigeConfig")["prestigeCost"].Size() * points["Prestige"].AsInt();
  for (const Json::Value hero : content.Table("CharacterIndex")["OwnableCharacters"].Elements()) {
    const auto steps = needed.find(hero.Text());
    content.Expect(steps == needed.end() || steps->second <= given,
                   "the golden steps of " + hero.Text() + " need more than the " + std::to_string(given) +
                       " points that a hero can get");
  }
}

const Check moves([](ContentReading& content) {
  std::map<std::string, int32_t> owned, needed;
  std::set<std::string_view> ready;
  content.Each(content.Open("Moves"), [&](const Json::Value& move) {
    CheckSteps(content, move);
    if (move["AbilityType"].View() == "Basic" && move["Cooldown"].AsInt() == 0)
      ready.insert(move["Synergy"].View());
    owned[move["Synergy"].Text()] += move["CommonUpgrades"].IsEmpty() ? 0 : 1;
    for (const Json::Value step : move["AscensionUpgrades"].Elements())
      needed[move["Synergy"].Text()] += step["AscendedPointsCost"].AsInt();
  });
  CheckTalentPoints(content, needed);
  for (const auto [person, record] : content.Records("Character").Members()) {
    content.Blame("content/data/people/" + std::string(person) + ".json");
    content.Expect(ready.contains(person), "has no Basic move for each turn, so a battle could stand still");
  }
  for (const Json::Value hero : content.Table("CharacterIndex")["OwnableCharacters"].Elements()) {
    content.Blame("content/data/people/" + hero.Text() + ".json");
    content.Expect(owned[hero.Text()] >= movesOfAHero,
                   "a hero has at least " + std::to_string(movesOfAHero) + " moves with something to learn");
  }
});

const Check gear([](ContentReading& content) {
  for (const Json::Value hero : content.Table("CharacterIndex")["OwnableCharacters"].Elements()) {
    content.Blame("content/data/people/" + hero.Text() + ".json");
    const int32_t pieces = content.Table("CharacterGear")[hero.View()].Size();
    content.Expect(pieces >= 1 && pieces <= piecesOfAHero,
                   "a hero wears 1 to " + std::to_string(piecesOfAHero) + " pieces of gear");
  }
  content.EachInRecords("Gear", "RankData", [&](const Json::Value& step) {
    content.Expect(step["Recipe"].Size() <= materialsOfAPiece,
                   "a piece shows no more than " + std::to_string(materialsOfAPiece) + " materials");
    content.Expect(step["Stats"].Size() <= statsOfAPiece,
                   "a piece shows no more than " + std::to_string(statsOfAPiece) + " stats");
  });
});

}  // namespace
