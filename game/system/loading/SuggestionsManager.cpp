#include "game/system/loading/SuggestionsManager.h"

#include "engine/base/Random.h"
#include "game/cellar/Files.h"
#include "game/cellar/LocalizationManager.h"
#include "game/common/Managed.h"
#include "game/data/config/ConfigFile.h"
#include "game/profile/Profile.h"

static const Managed<SuggestionsManager> suggestions(
    {.setUp =
         [](SuggestionsManager& suggestions, OstrelApp& app) {
           suggestions.Setup(Managers::DataOf(app), app.GetLocalizationManager(),
                             [&app] { return app.GetProfile().GetCurrency(Currency::Triumph); });
         },
     .loadData = &SuggestionsManager::ReloadData,
     .isLoaded = &SuggestionsManager::IsLoaded,
     .tearDown = &SuggestionsManager::Teardown});

SuggestionsManager& OstrelApp::GetSuggestionsManager() const {
  return suggestions.Of(*this);
}

void SuggestionsManager::Setup(DataLoader data, const LocalizationManager& texts,
                               std::function<int64_t()> progressScore) {
  _data = std::move(data);
  _texts = &texts;
  _progressScore = std::move(progressScore);
}

void SuggestionsManager::Teardown() {
  _suggestionData.clear();
  _data = nullptr;
}

void SuggestionsManager::ReloadData() {
  _data(Files::suggestionsFile, {this, &SuggestionsManager::OnSuggestionsFileLoaded});
}

void SuggestionsManager::OnSuggestionsFileLoaded(const DataFile& file) {
  const Json::Value suggestions = ReadDataFile(file, "Unable to load suggestions file: ");
  if (suggestions.IsNull()) return;

  _suggestionData.clear();
  for (const auto& [context, tips] : suggestions.Members()) {
    if (!tips.IsArray()) continue;
    std::vector<SuggestionData>& list = _suggestionData[std::string(context)];
    for (const Json::Value tip : tips.Elements()) {
      list.push_back({std::string(tip["text"].View()), tip["score"].AsLong(), tip["maxScore"].AsLong()});
    }
  }
  _isLoaded = true;
}

std::string SuggestionsManager::GetRandomSuggestion(std::string_view context) const {
  const auto tips = _suggestionData.find(context);
  if (tips == _suggestionData.end() || tips->second.empty()) return "";
  const int64_t progress = _progressScore();
  std::vector<const SuggestionData*> candidates;
  for (const SuggestionData& tip : tips->second) {
    if (tip.score <= progress && (tip.maxScore == -1 || tip.maxScore > progress)) candidates.push_back(&tip);
  }
  if (candidates.empty()) return "";
  return _texts->T(candidates[Random::Range(0, static_cast<int32_t>(candidates.size()))]->text);
}
