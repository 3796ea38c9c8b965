#include "game/system/messages/BaseMessage.h"

#include "game/cellar/LocalizationManager.h"
#include "game/common/HelpersJson.h"
#include "game/data/records/CharacterPrototype.h"
#include "game/data/records/ProtoDBManager.h"

// Which field of the message replaces each name in the text's braces.
struct BaseMessage::Kind {
  std::string_view type;
  const char *title, *body;
  std::vector<std::pair<const char*, const char*>> fields;
};

const BaseMessage::Kind BaseMessage::kinds[] = {
    {"OutpostConqueredMessage",
     "tf_outpost_conquer_title",
     "tf_outpost_conquer_body",
     {{"attacker", "Name"}, {"landName", "Land"}}},
    {"OutpostRaidedMessage",
     "tf_outpost_raided_title",
     "tf_outpost_raided_body",
     {{"landName", "Land"}, {"result", "Result"}, {"amount", "Amount"}}},
    {"SuperteamFightMessage",
     "tf_superteam_fight_title",
     "tf_superteam_fight_body",
     {{"defenderTeam", "DefenderTeamName"},
      {"attackerName", "AttackerName"},
      {"attackerTeam", "AttackerTeamName"}}},
    {"AvailableHeroClaimMessage", "tf_hero_claimable", "tf_hero_now_claimed", {{"heroName", "Hero"}}}};

namespace {

// Servers write keys with a capital or a small first letter. The small one takes precedence.
template <class T>
void Read(const Json::Value& record, std::string key, T& field) {
  field = Helpers::GetJsonValue(record, key, field);
  key[0] = static_cast<char>(std::tolower(key[0]));
  if (key == "iD") key = "id";
  field = Helpers::GetJsonValue(record, key, field);
}

}  // namespace

const BaseMessage::Kind* BaseMessage::KindOf(std::string_view type) {
  const auto kind = std::ranges::find(kinds, type, &Kind::type);
  return kind == std::end(kinds) ? nullptr : kind;
}

bool BaseMessage::IsKnown(std::string_view type) {
  return KindOf(type) != nullptr;
}

BaseMessage::BaseMessage(const Json::Value& record, bool isValid)
    : _record(record), _kind(isValid ? KindOf(record["type"].View()) : nullptr) {
  Read(record, "Seen", Seen);
  Read(record, "ID", ID);
  Read(record, "Type", Type);
  Read(record, "Username", Username);
  Read(record, "From", From);
  Read(record, "To", To);
  Read(record, "Subject", Subject);
  Read(record, "Body", Body);
  Read(record, "Icon", Icon);
  Read(record, "Timestamp", Timestamp);
}

std::string BaseMessage::Field(const std::string& name) const {
  std::string value;
  Read(_record, name, value);
  return value;
}

std::string BaseMessage::ToTitle(const LocalizationManager& texts) const {
  return _kind ? texts.T(_kind->title) : "";
}

std::string BaseMessage::ToBody(const LocalizationManager& texts, const ProtoDBManager& protoDB) const {
  if (!_kind) return "";
  LocalizationManager::Values values;
  for (const auto& [placeholder, field] : _kind->fields) {
    const auto hero =
        std::string_view(field) == "Hero" ? protoDB.GetPrototype<CharacterPrototype>(Field(field)) : nullptr;
    values.emplace_back(placeholder, hero ? texts.T(hero->name) : Field(field));
  }
  return texts.T(_kind->body, values);
}
