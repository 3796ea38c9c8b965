#pragma once

#include "game/cellar/DataLoader.h"

class LocalizationManager;

// The hints on the loading screen. They depend on the context and on the player's progress.
class SuggestionsManager : public Tracked {
 public:
  void Setup(DataLoader data, const LocalizationManager& texts, std::function<int64_t()> progressScore);
  void Teardown();
  void ReloadData();
  bool IsLoaded() const { return _isLoaded; }

  // "" if there is no hint for this player.
  std::string GetRandomSuggestion(std::string_view context) const;

 private:
  struct SuggestionData {
    std::string text;  // an id
    int64_t score;     // shown from this score on
    int64_t maxScore;  // hidden from this score on; -1: never
  };

  void OnSuggestionsFileLoaded(const DataFile& file);

  DataLoader _data;
  const LocalizationManager* _texts = nullptr;
  std::function<int64_t()> _progressScore;
  std::map<std::string, std::vector<SuggestionData>, std::less<>> _suggestionData;
  bool _isLoaded = false;
};
