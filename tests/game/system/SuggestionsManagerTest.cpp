#include "game/system/loading/SuggestionsManager.h"

#include "game/cellar/LocalizationManager.h"
#include "tests/game/data/Fixtures.h"

namespace {

TEST_F(DataTest, SuggestionsFollowThePlayersProgress) {
  files["ScreenSuggestions"] = R"({"hub": [{"text": "early", "score": 0, "maxScore": 100},
                                           {"text": "middle", "score": 100, "maxScore": 200},
                                           {"text": "late", "score": 200, "maxScore": -1},
                                           {"text": "never", "score": 0}],
                                   "none": [], "note": "no list"})";
  LocalizationManager texts;
  SuggestionsManager suggestions;
  int64_t progress = 0;
  suggestions.Setup(files.Loader(), texts, [&] { return progress; });
  EXPECT_FALSE(suggestions.IsLoaded());
  suggestions.ReloadData();
  EXPECT_TRUE(suggestions.IsLoaded());

  const std::pair<int64_t, const char*> shown[] = {{-1, ""},          {0, "[early]"},    {99, "[early]"},
                                                   {100, "[middle]"}, {199, "[middle]"}, {200, "[late]"}};
  for (const auto& [score, text] : shown) {
    progress = score;
    EXPECT_EQ(suggestions.GetRandomSuggestion("hub"), text) << score;
  }
  EXPECT_EQ(suggestions.GetRandomSuggestion("none"), "");
  EXPECT_EQ(suggestions.GetRandomSuggestion("elsewhere"), "");

  files["ScreenSuggestions"] = "{";
  suggestions.ReloadData();
  EXPECT_EQ(problems.size(), 1u);
  EXPECT_EQ(suggestions.GetRandomSuggestion("hub"), "[late]") << "what was there stays";
}

}  // namespace
