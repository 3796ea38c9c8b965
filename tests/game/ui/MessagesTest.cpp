// Checks the game's messages in pop-ups: every title that has its own text.
#include <regex>

#include "game/ui/framework/popups/HelpersPopups.h"
#include "game/ui/framework/tendrils/PopupManager.h"
#include "game/ui/kit/popups/TachyraAmountPopupHub.h"
#include "json/Parser.h"
#include "tests/game/hub/Fixtures.h"

namespace {

struct MessagesTest : HubTest {
  std::map<std::string, std::string> texts;

  MessagesTest() {
    const std::regex placeholder(R"(\{\w+\})");
    for (const auto& file : std::filesystem::directory_iterator("content/data/texts")) {
      for (const auto& [id, text] : Json::Parser::ParseFile(file.path()).Members())
        texts[std::string(id)] = std::regex_replace(text.Text(), placeholder, "Mother Bramble");
    }
  }
  // The text that belongs to a title, or "" if the title is that of a screen.
  std::string TextUnder(const std::string& title) const {
    const std::string subject = title.substr(0, title.rfind('_') + 1);
    for (const char* ending : {"desc", "des", "description", "body", "text", "content"}) {
      if (const auto found = texts.find(subject + ending); found != texts.end()) return found->second;
    }
    return "";
  }
};

TEST_F(MessagesTest, EachFitsItsPopup) {
  int32_t shown = 0;
  for (const auto& [id, title] : texts) {
    const std::string text = id.ends_with("_title") ? TextUnder(id) : "";
    if (text.empty()) continue;
    Helpers::QueueBasicPopup(title, text, texts.at("tf_continue"));
    ASSERT_TRUE(Says(title) && Settle()) << id;
    Look("message-" + id);
    Back();
    ++shown;
  }
  EXPECT_GT(shown, 100);
}

TEST_F(MessagesTest, AnErrorAndAnAmountFitTheirs) {
  const auto amount = std::make_shared<TachyraAmountPopupData>();
  amount->title = texts.at("tf_autoresolve_multi_title");
  amount->content = texts.at("tf_how_many_tachyra");
  amount->buttonLabel = texts.at("tf_autoresolve");
  amount->maxAmount = 12;
  amount->costs = {{"Tempus", 6}, {"Energy", 3}};
  App().GetPopupManager().QueuePopup(TachyraAmountPopupHub::UIKey, amount, UILayerEnums::ConfirmationLayer);
  ASSERT_TRUE(Says(amount->title) && Settle());
  Look("amount");
  Back();
  Helpers::QueueErrorPopup({.title = texts.at("tf_no_connection_title"),
                            .body = texts.at("tf_no_connection_body"),
                            .okButton = texts.at("tf_retry_error_button")});
  ASSERT_TRUE(Says(texts.at("tf_no_connection_title")) && Settle());
  Look("error");
}

}  // namespace
