#include "game/system/rating/RateMeUIManager.h"

#include "engine/device/Preferences.h"
#include "game/cellar/Files.h"
#include "game/common/Managed.h"
#include "game/data/config/ConfigFile.h"

static const Managed<RateMeUIManager> managed({.loadData = &RateMeUIManager::Setup,
                                               .tearDown = &RateMeUIManager::Teardown});

RateMeUIManager& OstrelApp::GetRateMeUIManager() const {
  return managed.Of(*this);
}

void RateMeUIManager::ScreenParams::Describe(Type<ScreenParams>& type) {
  JSON_FIELDS(ScreenParams, ID, ImageAssetName, InitialHeaderText, InitialDescriptionText,
              InitialFeedbackButtonText, InitialRateButtonText, PositiveHeaderText, PositiveDescriptionText,
              PositiveFeedbackButtonText, PositiveRateButtonText);
  JSON_FIELDS(ScreenParams, NegativeHeaderText, NegativeDescriptionText, NegativeFeedbackButtonText,
              NegativeRateButtonText);
}

void RateMeUIManager::Setup(const DataLoader& load) {
  load(Files::RateMeConfigFile, {this, &RateMeUIManager::OnFileLoaded});
}

void RateMeUIManager::Teardown() {
  _screensByName.clear();
  _data = {};
  _isLoaded = false;
}

void RateMeUIManager::OnFileLoaded(const DataFile& file) {
  if (!file.asset) return;
  ReadConfigFile(file, [this](const Json::Value& data) {
    _data = data;
    for (const Json::Value& screen : _data["Screens"].Elements())
      _screensByName[screen["ID"].View()] = ReadData<ScreenParams>(screen);
    _isLoaded = true;
  });
}

int32_t RateMeUIManager::GetNextScreenIndex(const std::string& category) const {
  const int32_t count = _data[category].Size();
  if (count == 0) return -1;
  const int32_t last = Preferences::GetInt(INDEX_KEY_PREFIX + category, -1);
  return last >= count ? 0 : (last + 1) % count;
}

const RateMeUIManager::ScreenParams* RateMeUIManager::GetAssetInfoForCategory(const std::string& category) {
  const int32_t next = GetNextScreenIndex(category);
  if (next < 0) return nullptr;
  const auto screen = _screensByName.find(_data[category][next].View());
  if (screen == _screensByName.end()) return nullptr;
  Preferences::SetInt(INDEX_KEY_PREFIX + category, next);
  return &screen->second;
}
