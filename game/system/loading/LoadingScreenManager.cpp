#include "game/system/loading/LoadingScreenManager.h"

#include "engine/device/Culture.h"
#include "engine/drawing/Texture.h"
#include "engine/objects/Object.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/assets/AssetManager.h"
#include "game/cellar/Files.h"
#include "game/cellar/LocalizationManager.h"
#include "game/cellar/OptionsManager.h"
#include "game/common/Managed.h"
#include "game/data/config/ConfigFile.h"

static const Managed<LoadingScreenManager> managed({.loadData =
                                                        [](LoadingScreenManager& screens, OstrelApp& app) {
                                                          screens.Setup(app.GetOptionsManager(),
                                                                        Managers::DataOf(app),
                                                                        app.GetAssetManager());
                                                        },
                                                    .isLoaded = &LoadingScreenManager::IsLoaded,
                                                    .tearDown = &LoadingScreenManager::Teardown});

LoadingScreenManager& OstrelApp::GetLoadingScreenManager() const {
  return managed.Of(*this);
}

namespace {

std::string PositionKey(const std::string& category) {
  return "LoadingPopupKey_" + category;
}

}  // namespace

void LoadingScreenManager::ScreenParams::Parse(const Json::Value& screen) {
  ID = screen["ID"].Text();
  ImageAssetName = screen["ImageAssetName"].Text();
  for (size_t i = 0; i < LeftText.size(); ++i) {
    LeftText[i] = screen["LeftText" + std::to_string(i)].Text();
    RightText[i] = screen["RightText" + std::to_string(i)].Text();
  }
  LeftAffinity = screen["LeftAffinity"].Text();
  RightAffinity = screen["RightAffinity"].Text();
  ShowRotatingHints = screen["ShowRotatingHints"].AsBoolean();
  SpinnerColor1 = screen["SpinnerColor1"].Text();
  SpinnerColor2 = screen["SpinnerColor2"].Text();
  SpinnerPos = screen["SpinnerPos"].Text();
}

void LoadingScreenManager::ScreenParams::SetLabel(const LocalizationManager& texts, Label& label,
                                                  const std::string& textId, bool forceUppercase) {
  label.Owner().SetActive(!textId.empty());
  if (textId.empty()) return;
  const std::string text = texts.T(textId);
  label.SetText(forceUppercase ? Culture::Upper(text) : text);
}

void LoadingScreenManager::ScreenParams::SetSprite(Sprite& widget, const std::string& sprite) {
  widget.Owner().SetActive(!sprite.empty());
  if (!sprite.empty()) widget.SetSpriteName(sprite);
}

void LoadingScreenManager::Setup(OptionsManager& options, const DataLoader& data, AssetManager& assets) {
  _isLoaded = false;
  _opts = &options;
  _assets = &assets;
  data(Files::LoadingScreenConfigFile, {this, &LoadingScreenManager::OnDataLoaded});
}

void LoadingScreenManager::Teardown() {
  _isLoaded = false;
  _opts = nullptr;
  _assets = nullptr;
  _picture = {};
  _data = {};
  _screensByName.clear();
}

void LoadingScreenManager::OnDataLoaded(const DataFile& file) {
  if (!file.asset || !_opts) return;
  ReadConfigFile(file, [this](const Json::Value& data) {
    _data = data;
    for (const Json::Value screen : _data["Screens"].Elements()) {
      ScreenParams params;
      params.Parse(screen);
      _screensByName[params.ID] = params;
    }
    _isLoaded = true;
  });
}

Json::Value LoadingScreenManager::GetCategoryJson(const std::string& category) const {
  return _data[category];
}

int32_t LoadingScreenManager::GetCurrentScreenIndex(const std::string& category) const {
  const int32_t position = _opts ? _opts->GetIntSlow(PositionKey(category), -1) : -1;
  return position >= 0 && position < GetCategoryJson(category).Size() ? position : -1;
}

int32_t LoadingScreenManager::GetNextScreenIndex(const std::string& category) const {
  const int32_t count = GetCategoryJson(category).Size();
  return count == 0 ? -1 : (GetCurrentScreenIndex(category) + 1) % count;
}

const LoadingScreenManager::ScreenParams* LoadingScreenManager::FindScreen(const std::string& id) const {
  const auto screen = _screensByName.find(id);
  return screen == _screensByName.end() ? nullptr : &screen->second;
}

const LoadingScreenManager::ScreenParams* LoadingScreenManager::GetAssetInfoForCategory(
    const std::string& category) {
  const Json::Value list = GetCategoryJson(category);
  const int32_t current = GetCurrentScreenIndex(category);
  const int32_t next = GetNextScreenIndex(category);
  const ScreenParams* screen = FindScreen(current == -1 ? "Default" : list[current].Text());
  // Otherwise, the screen would open before its picture. The next screen's is requested only after this,
  // because it may be the same.
  if (screen) _picture = _assets->LoadAssetSync<Texture>(screen->ImageAssetName, true);
  const ScreenParams* following = next == current ? nullptr : FindScreen(list[next].Text());
  if (following) {
    const Action<AssetHandle<Texture>> fetched(this, [this, category](const AssetHandle<Texture>&) {
      if (_opts) _opts->SetIntSlow(PositionKey(category), GetNextScreenIndex(category));
    });
    _assets->LoadAssetAsync<Texture>(following->ImageAssetName, fetched);
  }
  return screen;
}
