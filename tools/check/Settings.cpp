#include "game/data/config/GlobalConfigManager.h"
#include "game/ui/kit/badges/BadgeInput.h"
#include "json/DerivedTypes.h"
#include "tools/check/DataSource.h"

// "GlobalConfig.txt" lists only changed settings, so the game would silently ignore a misspelt one.
namespace {

using DamageType = BattleWords::DamageType;

// Everything that the game reads from this file, besides the fields of the GlobalConfigManager.
struct Settings : GlobalConfigManager {
  Json::OrderedMap<Json::Value> notifications;
  Json::Value attackMatchups, matchupBonuses, Experiments;
  Json::Value profilingServer, swrve, tollana, inappBilling, adjust, facebook;  // of outside services

  static void Describe(Type<Settings>& type) {
    type.Base<GlobalConfigManager>();
    type.Field("badges", &Settings::badgeDefinitions);
    JSON_FIELDS(Settings, ids, eventSettings, inboxSettings, notifications, attackMatchups, matchupBonuses,
                Experiments, profilingServer, swrve, tollana, inappBilling, adjust, facebook);
  }
};

void CheckMatchups(ContentReading& content, const Json::Value& config) {
  const Json::Value bonuses = config["matchupBonuses"];
  std::set<std::string> attackers;
  content.In(config, "attackMatchups", [&](const Json::Value& matchups) {
    content.Each(matchups, [&](const Json::Value& matchup) {
      attackers.insert(matchup["attacker"].Text());
      content.In(matchup, "severity", [&](const Json::Value& severities) {
        for (const auto& type : EnumTableOf(DamageType()).Members()) {
          content.In(severities, type.name, [&](const Json::Value& severity) {
            content.Expect(bonuses.Has(severity.View()), "one of the matchupBonuses is expected");
          });
        }
      });
    });
    for (const auto& type : EnumTableOf(DamageType()).Members())
      content.Expect(attackers.contains(std::string(type.name)),
                     "nobody says what " + std::string(type.name) + " does");
  });
}

// The game knows the offer by its id, and the server by its mark.
void CheckFirstPurchase(ContentReading& content, const std::string& free) {
  for (const Json::Value offer : content.Table("StoreOffers").Elements()) {
    content.Expect(
        offer["FirstIsFree"].AsBoolean() == (offer["id"].View() == free),
        "ids/firstPurchase is " + free + ", which does not fit the FirstIsFree of " + offer["id"].Text());
  }
}

void CheckBadges(ContentReading& content, const Json::Value& badge) {
  content.In(badge, "inputs", [&](const Json::Value& inputs) {
    content.Each(inputs, [&](const Json::Value& arguments) {
      const std::string name = content.Key() + "BadgeInput";
      const std::unique_ptr<BadgeInput> input = Json::Create<BadgeInput>(name);
      if (!input) return content.Problem("there is no " + name);
      Json::TypeInfo::Find(name)->Read(dynamic_cast<void*>(input.get()), arguments, content);
    });
  });
}

const Check check([](ContentReading& content) {
  const Json::Value config = content.OpenFile("streaming/GlobalConfig.txt");
  const Settings settings = content.ReadWritten<Settings>(config);
  content.Expect(settings.maximumHeroicRank == content.File("data/rules/ranks.json")["ranks"].Size() - 2,
                 "maximumHeroicRank: only the last rank makes a legend");
  content.Expect(settings.combatAnimationSpeedNormal > 0 && settings.combatAnimationSpeedFast > 0,
                 "combatAnimationSpeed: a battle would stand still");
  content.Expect(settings.touchHoldTime > 0, "touchHoldTime: each tap would count as a long one");
  CheckFirstPurchase(content, settings.ids.firstPurchase);
  CheckMatchups(content, config);
  content.In(config, "badges", [&](const Json::Value& badges) {
    content.Each(badges, [&](const Json::Value& badge) { CheckBadges(content, badge); });
  });
  content.In(config, "showRateMeBools", [&](const Json::Value& occasions) {
    content.Each(occasions, [&](const Json::Value&) { content.Names("word of the game", content.Key()); });
  });
  content.NamesIn(config["notifications"], "featureRuntimeFlags", "runtime variable");
});

const NameList variables("runtime variable", [](const ContentReading& content) {
  return content.File("server/RuntimeVars.json").MemberNames();
});

const NameList badges("badge", [](const ContentReading& content) {
  return content.File("streaming/GlobalConfig.txt")["badges"].MemberNames();
});

}  // namespace
