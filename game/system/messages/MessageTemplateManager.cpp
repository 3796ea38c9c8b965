#include "game/system/messages/MessageTemplateManager.h"

#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/Managed.h"
#include "game/data/config/ConfigFile.h"

static const Managed<MessageTemplateManager> templates({.loadData = &MessageTemplateManager::ReloadData,
                                                        .isLoaded = &MessageTemplateManager::IsLoaded});

MessageTemplateManager& OstrelApp::GetMessageTemplateManager() const {
  return templates.Of(*this);
}

namespace {

struct MessageTemplateValidationException : std::runtime_error {
  explicit MessageTemplateValidationException(const std::string& what)
      : std::runtime_error("Message failed to validate: " + what) {}
};

constexpr std::tuple<std::string_view, Json::ValueType, const char*> kinds[] = {
    {"boolean", Json::ValueType::Boolean, "Boolean"}, {"int", Json::ValueType::Int, "Int"},
    {"long", Json::ValueType::Long, "Long"},          {"float", Json::ValueType::Float, "Float"},
    {"string", Json::ValueType::String, "String"},    {"array", Json::ValueType::Array, "Array"},
    {"object", Json::ValueType::Object, "Object"}};

void ValidateMessage(const Json::Value& templateFields, const Json::Value& message) {
  for (const auto& [key, field] : templateFields.Members()) {
    const std::string name(key), type = field["type"].Text();
    const Json::Value value = message[name];
    if (value.IsNull()) {
      if (field["required"].AsBoolean())
        throw MessageTemplateValidationException("missing required field '" + name + "'");
      continue;
    }
    const auto kind =
        std::ranges::find_if(kinds, [&](const auto& each) { return std::get<0>(each) == type; });
    if (kind == std::end(kinds))
      throw MessageTemplateValidationException("unknown field type '" + type + "'");
    if (value.Type() != std::get<1>(*kind))
      throw MessageTemplateValidationException("field '" + name + "' is not of type " + std::get<2>(*kind));
    if (value.IsObject()) ValidateMessage(field["fields"], value);
  }
}

}  // namespace

void MessageTemplateManager::ReloadData(const DataLoader& load) {
  load(Files::messageTemplatesFile, {this, &MessageTemplateManager::OnMessageTemplatesFileLoaded});
}

void MessageTemplateManager::OnMessageTemplatesFileLoaded(const DataFile& file) {
  _templates = ReadDataFile(file, "Unable to load message template file: ");
  _isLoaded = true;
}

std::shared_ptr<BaseMessage> MessageTemplateManager::GenereateMessage(const Json::Value& message) const {
  const std::string type = message["type"].Text();
  const bool isValid = ValidateMessageType(type, message) && BaseMessage::IsKnown(type);
  if (!isValid) LoggingManager::LogWarning("Message Failed Validation for type " + type);
  return std::make_shared<BaseMessage>(message, isValid);
}

bool MessageTemplateManager::ValidateMessageType(const std::string& messageType,
                                                 const Json::Value& message) const {
  const Json::Value fitting = _templates[messageType];
  if (fitting.IsEmpty()) {
    LoggingManager::LogError("Missing MessageTemplate '" + messageType + "'");
    return false;
  }
  try {
    ValidateMessage(fitting["fields"], message);
    return true;
  } catch (const MessageTemplateValidationException& exception) {
    LoggingManager::LogError(exception.what());
    return false;
  }
}
