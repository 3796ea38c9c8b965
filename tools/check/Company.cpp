#include "game/data/tables/BondData.h"
#include "tools/check/ContentReading.h"

// Every hero that can be won must belong to a pair with a bond, and to a group with a synergy. Heroes that a
// new player does not have yet must arrive with a scene.
namespace {

class Bonds {
 public:
  explicit Bonds(ContentReading& content)
      : _characters(content.Records("Character")),
        _company(content.Table("CharacterIndex")["OwnableCharacters"]),
        _bonds(content.Read<BondData::Shape>(content.Open("Bonds"))) {}

  // A bond works with one pair of its heroes; a synergy needs more.
  bool Has(const Json::Value& hero, bool synergy) const {
    return std::ranges::any_of(_bonds, [&](const BondEntry& bond) {
      return Belongs(hero, bond) && std::ranges::any_of(bond.LevelList, [&](const BondLevel& level) {
               return (level.BondCount > 1) == synergy && Pairs(bond) >= level.BondCount;
             });
    });
  }

 private:
  bool Belongs(const Json::Value& hero, const BondEntry& bond) const {
    const Json::Value synergies = _characters[hero.View()]["synergies"];
    for (const Json::Value synergy : synergies.Elements()) {
      if (std::ranges::count(bond.SynergyList, synergy.View()) > 0) return true;
    }
    return false;
  }
  int32_t Pairs(const BondEntry& bond) const {
    int32_t heroes = 0;
    for (const Json::Value hero : _company.Elements()) heroes += Belongs(hero, bond);
    return heroes * (heroes - 1) / 2;
  }

  const Json::Value _characters, _company;
  const BondData::Shape _bonds;
};

const Check bonds([](ContentReading& content) {
  const Bonds bonds(content);
  for (const Json::Value hero : content.Table("CharacterIndex")["OwnableCharacters"].Elements()) {
    content.Blame("content/data/people/" + hero.Text() + ".json");
    content.Expect(bonds.Has(hero, false), "has no bond with anybody: Bonds.json lists the pairs");
    content.Expect(bonds.Has(hero, true), "has no synergy: none of the \"groups\" is in Bonds.json");
  }
});

const Check arrivals([](ContentReading& content) {
  const Json::Value company = content.Table("CharacterIndex")["OwnableCharacters"];
  for (int32_t i = content.File("server/players/newcomer.json")["Heroes"].AsInt(); i < company.Size(); ++i) {
    content.Blame("content/data/people/" + company[i].Text() + ".json");
    content.Expect(content.Records("Character")[company[i].View()].Has("characterRevealCutscene"),
                   "can be won, and has no \"arrival\"");
  }
});

}  // namespace
