#pragma once

#include "game/assets/AssetHandle.h"
#include "game/cellar/DataLoader.h"
#include "json/Value.h"

class AssetManager;
class Label;
class LocalizationManager;
class OptionsManager;
class Sprite;
class Texture;

// The pictures that are shown during changes of scene. Each category of changes has a list, which is shown in
// order. While one screen is open, the picture of the next one is downloaded.
class LoadingScreenManager : public Tracked {
 public:
  // Texts are ids, and affinities are names of sprites. For "", nothing is shown.
  struct ScreenParams {
    std::string ID;
    std::string ImageAssetName;
    std::array<std::string, 6> LeftText, RightText;
    std::string LeftAffinity, RightAffinity;
    bool ShowRotatingHints = false;
    std::string SpinnerColor1, SpinnerColor2;
    std::string SpinnerPos = "Left";  // or "Right"

    void Parse(const Json::Value& screen);

    // These fill in the loading screen. Without a text or sprite, they hide the widget.
    static void SetLabel(const LocalizationManager& texts, Label& label, const std::string& textId,
                         bool forceUppercase = false);
    static void SetSprite(Sprite& widget, const std::string& sprite);
  };

  void Setup(OptionsManager& options, const DataLoader& data, AssetManager& assets);
  void Teardown();
  bool IsLoaded() const { return _isLoaded; }

  // The screen to show now. Also starts to download the picture of the next one. Null if there is none.
  const ScreenParams* GetAssetInfoForCategory(const std::string& category);

 private:
  void OnDataLoaded(const DataFile& file);
  Json::Value GetCategoryJson(const std::string& category) const;
  int32_t GetCurrentScreenIndex(const std::string& category) const;  // -1 before the first one
  int32_t GetNextScreenIndex(const std::string& category) const;
  const ScreenParams* FindScreen(const std::string& id) const;

  OptionsManager* _opts = nullptr;
  AssetManager* _assets = nullptr;
  AssetHandle<Texture> _picture;  // of the screen that was shown last
  Json::Value _data;
  std::map<std::string, ScreenParams> _screensByName;
  bool _isLoaded = false;
};
