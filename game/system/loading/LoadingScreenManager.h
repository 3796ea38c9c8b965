#pragma once

#include "game/cellar/DataLoader.h"
#include "json/Value.h"

class AssetManager;
class Label;
class LocalizationManager;
class OptionsManager;
class Sprite;

// The illustrated screens behind which scenes change. Each category of transition has a list of them and
// shows one after the other; the next one's picture is fetched while the present one is showing.
class LoadingScreenManager : public Tracked {
 public:
  // Texts are ids, affinities are names of sprites; "" shows nothing there.
  struct ScreenParams {
    std::string ID;
    std::string ImageAssetName;
    std::array<std::string, 6> LeftText, RightText;
    std::string LeftAffinity, RightAffinity;
    bool ShowRotatingHints = false;
    std::string SpinnerColor1, SpinnerColor2;
    std::string SpinnerPos = "Left";  // or "Right"

    void Parse(const Json::Value& screen);

    // They fill the loading screen; without a text or sprite the widget's object is switched off.
    static void SetLabel(const LocalizationManager& texts, Label& label, const std::string& textId,
                         bool forceUppercase = false);
    static void SetSprite(Sprite& widget, const std::string& sprite);
  };

  void Setup(OptionsManager& options, const DataLoader& data, AssetManager& assets);
  void Teardown();
  bool IsLoaded() const { return _isLoaded; }

  // The screen to show now, and a reason to fetch the next one's picture. Null when there is none.
  const ScreenParams* GetAssetInfoForCategory(const std::string& category);

 private:
  void OnDataLoaded(const DataFile& file);
  Json::Value GetCategoryJson(const std::string& category) const;
  int32_t GetCurrentScreenIndex(const std::string& category) const;  // -1 before the first one
  int32_t GetNextScreenIndex(const std::string& category) const;
  const ScreenParams* FindScreen(const std::string& id) const;

  OptionsManager* _opts = nullptr;
  AssetManager* _assets = nullptr;
  Json::Value _data;
  std::map<std::string, ScreenParams> _screensByName;
  bool _isLoaded = false;
};
