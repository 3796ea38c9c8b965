#pragma once

#include "game/cellar/DataLoader.h"
#include "json/OrderedMap.h"
#include "json/Value.h"

class OptionsManager;

// Texts by id, in the player's language. It begins with the built-in texts, which the boot replaces with the
// text database of the language.
class LocalizationManager : public Tracked {
 public:
  // The names and values for the braces in a text: T("tf_hello", {{"name", player}}).
  using Values = std::vector<std::pair<std::string, std::string>>;

  LocalizationManager() { LoadDefaultLoc(); }
  void Setup(DataLoader data, OptionsManager& options, bool enableQALanguage);
  void Teardown();

  // If there is no text, this gives "[id]". An id "tf_hero_one" falls back to "tf_hero".
  std::string T(const std::string& id, const Values& values = {}) const;
  const std::string* GetTextFromLastLocalized(const std::string& id) const;  // the raw text, or null

  void LoadMappingFile(const std::string& name, Action<> loaded);
  // The text database of a language, or else the default one. Throws if there is neither.
  const std::string& GetLocalizedTextFilename(const std::string& language) const;
  // Always calls back. If there is no database, the built-in texts stay.
  void LoadLocalizedText(const std::string& name, Action<> loaded);
  void LoadFromRawJson(std::string_view text);

  const std::string& LanguageToUse() const { return _languageToUse; }
  bool TextIsLoaded() const { return _textIsLoaded; }
  std::vector<std::string> GetSupportedLanguage() const;

  static std::string_view LanguageNamevToLanguageAbrv(std::string_view language);  // "EN" for an unknown one
  static std::string_view LanguageAbrvToLanguageName(std::string_view abbreviation);
  static void SetCulture(std::string_view language);  // how numbers and dates are written

 private:
  void LoadDefaultLoc();
  void OnMappingFile(const DataFile& file);
  void OnLocalizedText(const DataFile& file);
  void UseTexts(const Json::Value& texts);
  const std::string* FindFallback(const std::string& id) const;

  DataLoader _data;
  std::string _languageToUse = "Default";
  Json::OrderedMap<std::string> _localizedTextToLanguageMapping;         // language to file
  Json::Value _lastLoc;                                                  // id to text
  mutable std::unordered_map<std::string, std::string> _localizationDB;  // texts that were already looked up
  bool _enableQALanguage = false;
  bool _textIsLoaded = false;

  // Set once the file has been requested, and until Teardown, so that each is loaded only once.
  bool _loadingMappingFile = false;
  bool _loadingLocalizedTextFile = false;
  Action<> _mappingLoaded;
  Action<> _textLoaded;
};
