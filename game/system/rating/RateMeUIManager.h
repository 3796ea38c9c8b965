#pragma once

#include "game/cellar/DataLoader.h"
#include "game/cellar/Fields.h"
#include "json/OrderedMap.h"

// The screens that ask whether the player likes the game. An experiment chooses a list, whose screens are
// shown one after the other.
class RateMeUIManager final : public Tracked {
 public:
  static constexpr const char* INDEX_KEY_PREFIX = "RateMePopupKey_";  // in the preferences

  // Texts are ids. Widgets without a text are hidden.
  struct ScreenParams {
    std::string ID;
    AssetId ImageAssetName;
    TextId InitialHeaderText, InitialDescriptionText, InitialFeedbackButtonText, InitialRateButtonText;
    TextId PositiveHeaderText, PositiveDescriptionText, PositiveFeedbackButtonText, PositiveRateButtonText;
    TextId NegativeHeaderText, NegativeDescriptionText, NegativeFeedbackButtonText, NegativeRateButtonText;
    static void Describe(Type<ScreenParams>& type);
  };

  void Setup(const DataLoader& load);
  void Teardown();
  bool IsLoaded() const { return _isLoaded; }

  int32_t GetNextScreenIndex(const std::string& category) const;  // -1 if the category has no screens
  // Returns the next screen and counts it as shown. Null if there is none.
  const ScreenParams* GetAssetInfoForCategory(const std::string& category);

 private:
  void OnFileLoaded(const DataFile& file);

  Json::Value _data;
  Json::OrderedMap<ScreenParams> _screensByName;
  bool _isLoaded = false;
};
