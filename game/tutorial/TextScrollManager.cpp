#include "game/tutorial/TextScrollManager.h"

#include "game/cellar/LoggingManager.h"
#include "game/common/App.h"
#include "game/common/Managed.h"
#include "game/data/config/ConfigFile.h"
#include "game/ui/framework/UIManager.h"
#include "game/ui/framework/popups/FadeToColorController.h"
#include "game/ui/kit/widgets/TextScrollUIController.h"
#include "json/Converter.h"

static const Managed<TextScrollManager> scroll;

TextScrollManager& OstrelApp::GetTextScrollManager() const {
  return scroll.Of(*this);
}

static constexpr Color black{0, 0, 0, 1};

void TextScrollManager::LoadTextScroll(const std::string& textScrollName,
                                       Action<const Record&> onLoadComplete) const {
  const auto read = [textScrollName, onLoadComplete](const DataFile& file) {
    if (!file.asset) LoggingManager::LogWarning("TextScrollManager: there is no text " + textScrollName);
    const Json::Value json = file.asset ? ReadDataFile(file, "TextScrollManager: ") : Json::Value();
    if (json.IsNull()) return onLoadComplete(nullptr);
    const auto scroll = std::make_shared<TextScroll>();
    scroll->textScrollName = textScrollName;
    scroll->Setup(json);
    onLoadComplete(scroll);
  };
  Managers::DataOf(App())(textScrollName, read);
}

void TextScrollManager::PlayTextScrollWithoutFades(const std::string& textScrollName, Action<> onPlayComplete,
                                                   bool skippable) {
  LoadTextScroll(textScrollName, {this, [=, this](const Record& textScroll) {
                                    RunTextScroll(textScroll, onPlayComplete, skippable);
                                  }});
}

// The screen stays black until the text is there, or until it turns out that there is none.
void TextScrollManager::PlayTextScroll(const std::string& textScrollName, Action<> onPlayComplete,
                                       bool immidiateFadeOut, bool immidiateFadeIn, bool skippable) {
  const auto fadeIn = [time = immidiateFadeIn ? 0 : FadeToColorController::STANDARD_FADE_DURATION] {
    App().GetFadeToColor()->FadeIn(black, time, {});
  };
  const auto run = [=, this](const Record& textScroll) {
    if (!RunTextScroll(textScroll, onPlayComplete, skippable, fadeIn)) fadeIn();
  };
  const auto load = [=, this] { LoadTextScroll(textScrollName, {this, run}); };
  App().GetFadeToColor()->FadeOut(black, immidiateFadeOut ? 0 : 0.3f, {this, load});
}

bool TextScrollManager::RunTextScroll(const Record& textScroll, const Action<>& onPlayComplete,
                                      bool skippable, Action<> onShown) {
  if (!textScroll) {
    onPlayComplete();
    return false;
  }
  textScroll->onCompleteCallback = onPlayComplete;
  textScroll->skippable = skippable;
  App().GetUIManager().Show(std::string(TextScrollUIController::UIKey), textScroll, 0,
                            UILayerEnums::DefaultPopupLayer, nullptr, std::move(onShown));
  return true;
}
