#pragma once

#include "game/cellar/DataLoader.h"

class LocalizationManager;

// The tips that the loading screen shows: by context, and by how far the player has come.
class SuggestionsManager : public Tracked {
 public:
  void Setup(DataLoader data, const LocalizationManager& texts, std::function<int64_t()> progressScore);
  void Teardown();
  void ReloadData();
  bool IsLoaded() const { return _isLoaded; }

  // "" when there is none for this player.
  std::string GetRandomSuggestion(std::string_view context) const;

 private:
  struct SuggestionData {
    std::string text;  // an id
    int64_t score;     // from which on it is shown
    int64_t maxScore;  // from which on it is shown no more; -1 for never
  };

  void OnSuggestionsFileLoaded(const DataFile& file);

  DataLoader _data;
  const LocalizationManager* _texts = nullptr;
  std::function<int64_t()> _progressScore;
  std::map<std::string, std::vector<SuggestionData>, std::less<>> _suggestionData;
  bool _isLoaded = false;
};
