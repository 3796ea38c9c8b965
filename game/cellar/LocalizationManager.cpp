#include "game/cellar/LocalizationManager.h"

#include "engine/base/Utf8.h"
#include "engine/device/Culture.h"
#include "engine/device/Device.h"
#include "game/cellar/Files.h"
#include "game/cellar/LoggingManager.h"
#include "game/cellar/OptionsManager.h"
#include "game/cellar/StreamingAssetsLoader.h"
#include "json/Compiler.h"
#include "json/Parser.h"

namespace {

struct Language {
  std::string_view name;
  std::string_view abbreviation;
  std::string_view culture;
};

constexpr Language languages[] = {
    {"English", "EN", "en-US"},
    {"Portuguese", "BPT", "pt-BR"},
    {"ChineseSimplified", "CHS", "zh-CN"},
    {"ChineseTraditional", "CHT", "zh-TW"},
    {"German", "DE", "de-DE"},
    {"French", "FR", "fr-FR"},
    {"Italian", "IT", "it-IT"},
    {"Japanese", "JPN", "ja-JP"},
    {"Korean", "KO", "ko-KR"},
    {"Spanish", "LAS", "es-ES"},
    {"Russian", "RUS", "ru-RU"},
    {"Chinese", "EN", "zh-CN"},  // if the device does not say which kind
};

const Language& Find(std::string_view name) {
  const auto language = std::ranges::find(languages, name, &Language::name);
  return language == std::end(languages) ? languages[0] : *language;
}

void ReplaceAll(std::string& text, const std::string& what, const std::string& with) {
  for (size_t at = text.find(what); at != text.npos; at = text.find(what, at + with.size())) {
    text.replace(at, what.size(), with);
  }
}

}  // namespace

void LocalizationManager::Setup(DataLoader data, OptionsManager& options, bool enableQALanguage) {
  _data = std::move(data);
  LoadDefaultLoc();
  _enableQALanguage = enableQALanguage;
  SetCulture("");
  _languageToUse = options.GetString(OptionsManager::LocaleKey, Device::Language());
}

void LocalizationManager::Teardown() {
  _data = nullptr;
  _localizedTextToLanguageMapping.clear();
  _loadingMappingFile = _loadingLocalizedTextFile = _textIsLoaded = false;
  LoadDefaultLoc();
}

void LocalizationManager::LoadDefaultLoc() {
  const std::optional<std::string> file = StreamingAssetsLoader::GetFileAsString(Files::defaultStringsFile);
  Json::Value texts;
  try {
    if (file) texts = Json::Parser::Parse(*file);
  } catch (const Json::ParseException& exception) {
    LoggingManager::LogError(std::string(Files::defaultStringsFile) + ": " + exception.what());
  }
  UseTexts(texts);
}

void LocalizationManager::UseTexts(const Json::Value& texts) {
  _lastLoc = texts;
  _localizationDB.clear();
}

const std::string* LocalizationManager::GetTextFromLastLocalized(const std::string& id) const {
  const Json::Value text = _lastLoc[id];
  if (text.IsNull()) return nullptr;
  return &(_localizationDB[id] = text.Text());
}

const std::string* LocalizationManager::FindFallback(const std::string& id) const {
  const size_t lastPart = id.rfind('_');
  if (lastPart != id.npos) return lastPart == 0 ? nullptr : GetTextFromLastLocalized(id.substr(0, lastPart));
  if (_languageToUse == "Default" || _languageToUse == "English") return nullptr;
  const std::string* text =
      GetTextFromLastLocalized(id + "_" + std::string(LanguageNamevToLanguageAbrv(_languageToUse)));
  return text && !text->empty() ? text : nullptr;
}

std::string LocalizationManager::T(const std::string& id, const Values& values) const {
  std::string text;
  if (const auto known = _localizationDB.find(id); known != _localizationDB.end()) {
    text = _enableQALanguage ? "******" + known->second + "******" : known->second;
  } else {
    const std::string* found = GetTextFromLastLocalized(id);
    if (!found) found = FindFallback(id);
    text = found ? *found : "[" + id + "]";
  }
  for (const auto& [name, value] : values) ReplaceAll(text, "{" + name + "}", KeptApart(value));
  return text;
}

// --- the files

void LocalizationManager::LoadMappingFile(const std::string& name, Action<> loaded) {
  if (_loadingMappingFile) {
    return LoggingManager::LogError("Attempting to load LocalizedTextToMapping already in progress.");
  }
  _loadingMappingFile = true;
  _mappingLoaded = std::move(loaded);
  _data(name, {this, &LocalizationManager::OnMappingFile});
}

void LocalizationManager::OnMappingFile(const DataFile& file) {
  if (!_loadingMappingFile) return;  // torn down meanwhile
  _localizedTextToLanguageMapping.clear();
  try {
    for (const auto& [language, name] : Json::Parser::Parse(file.Contents().Text()).Members()) {
      _localizedTextToLanguageMapping[language] = name.Text();
    }
  } catch (const std::exception& exception) {
    LoggingManager::LogError("Unable to load " + file.name + ": " + exception.what());
  }
  _mappingLoaded();
}

const std::string& LocalizationManager::GetLocalizedTextFilename(const std::string& language) const {
  LoggingManager::Log("Localizationmanager.GetLocalizedTextFilename(" + language + ")");
  const auto own = _localizedTextToLanguageMapping.find(language);
  if (own != _localizedTextToLanguageMapping.end()) return own->second;
  LoggingManager::Log("No localized text found for " + language + ". Trying default");
  const auto general = _localizedTextToLanguageMapping.find("Default");
  if (general != _localizedTextToLanguageMapping.end()) return general->second;
  throw std::runtime_error("No default localized text file found");
}

void LocalizationManager::LoadLocalizedText(const std::string& name, Action<> loaded) {
  if (_loadingLocalizedTextFile) {
    return LoggingManager::LogError("Attempting to load LocalizedText already in progress.");
  }
  _loadingLocalizedTextFile = true;
  _textLoaded = std::move(loaded);
  _data(name, {this, &LocalizationManager::OnLocalizedText});
}

void LocalizationManager::OnLocalizedText(const DataFile& file) {
  if (!_loadingLocalizedTextFile) return;  // torn down meanwhile
  try {
    if (!file.asset) {
      throw std::runtime_error("AssetHandle or asset from assetHandle is null for the Localization file");
    }
    UseTexts(Json::Compiler::Parse(file.asset->Text()));
  } catch (const std::exception& exception) {
    LoggingManager::LogError(std::string("Unable to load localization: ") + exception.what());
  }
  _textIsLoaded = true;
  _textLoaded();
}

void LocalizationManager::LoadFromRawJson(std::string_view text) {
  _loadingLocalizedTextFile = true;
  UseTexts(Json::Parser::Parse(text));
  _textIsLoaded = true;
}

// --- languages

std::vector<std::string> LocalizationManager::GetSupportedLanguage() const {
  std::vector<std::string> names;
  for (const auto& [language, file] : _localizedTextToLanguageMapping) names.push_back(language);
  return names;
}

std::string_view LocalizationManager::LanguageNamevToLanguageAbrv(std::string_view language) {
  return Find(language).abbreviation;
}

std::string_view LocalizationManager::LanguageAbrvToLanguageName(std::string_view abbreviation) {
  if (abbreviation == "SP") return "Spanish";
  const auto language = std::ranges::find(languages, abbreviation, &Language::abbreviation);
  return language == std::end(languages) ? "English" : language->name;
}

void LocalizationManager::SetCulture(std::string_view language) {
  Culture::Set(std::string(Find(language).culture));
}
