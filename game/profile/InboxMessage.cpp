#include "game/profile/InboxMessage.h"

#include "json/Converter.h"

InboxMessage::InboxMessage(const Json::Value& record)
    : ID(record["id"].Text()),
      Priority(record["priority"].AsInt()),
      Type(Json::Converter::AsEnum<MessageType>(record["type"])),
      DisplayFormat(Json::Converter::AsString(record["displayFormat"], "Default")),
      Date(record["timestamp"].AsLong()),
      ExpirationDate(record["expirationDate"].AsLong()),
      Rewards(Json::Converter::AsObjectList<Reward>(record["rewards"], &Reward::FromJson)),
      TargetUri(record["uri"].Text()),
      Seen(record["seen"].AsBoolean()),
      OriginalSeen(Seen),
      _data(record) {}

std::shared_ptr<InboxMessage> InboxMessage::Parse(const Json::Value& record) {
  return record.IsNull() ? nullptr : std::make_shared<InboxMessage>(record);
}

std::vector<Reward> InboxMessage::GetRewardsList(std::string_view field) const {
  if (field == "rewards") return Rewards;
  return Json::Converter::AsObjectList<Reward>(_data[field], &Reward::FromJson);
}

bool InboxMessage::FieldIsToBeLocalized(std::string_view field) const {
  if (Type == MessageType::PvPLeagueClaim) return true;
  const Json::Value fields = _data["localization"];
  return fields.IsObject() ? fields[field].AsBoolean() : fields.AsBoolean();
}

std::string InboxMessage::GetTextField(const LocalizationManager& texts, std::string_view field) const {
  const std::string text = GetField(field);
  if (text.empty() || !FieldIsToBeLocalized(field)) return text;
  LocalizationManager::Values tokens;
  for (const auto& [name, value] : _data["unlocalizedTokens"].Members()) {
    tokens.emplace_back(name, value.Text());
  }
  for (const auto& [name, id] : _data["localizedTokens"].Members()) {
    tokens.emplace_back(name, texts.T(id.Text()));
  }
  return texts.T(text, tokens);
}
