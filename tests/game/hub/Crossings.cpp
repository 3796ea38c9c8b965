// What goes wrong with screens, done to any of them.
#include "game/profile/Profile.h"
#include "game/ui/framework/tendrils/TendrilManager.h"
#include "tests/game/hub/Fixtures.h"

namespace {

using Lines = std::vector<std::string>;

constexpr float silence = 2;  // seconds: the busy sign is up by then

// Clocks go on meanwhile, and the order of the screens is not theirs to keep.
Lines TextsWithoutDigits() {
  Lines texts = Screen::Texts();
  for (std::string& text : texts) {
    std::erase_if(text, [](uint8_t c) { return std::isdigit(c); });
    // A second may turn "2w" into "1w 6d".
    if (text.find_first_not_of(" :wdhmins") == text.npos) text.clear();
  }
  std::ranges::sort(texts);
  return texts;
}

std::map<std::string, int64_t> Purse(const ProfileData& player) {
  std::map<std::string, int64_t> purse;
  for (const auto& [currency, amount] : player.Currencies()) purse[currency] = amount;
  return purse;
}

}  // namespace

void HubTest::Cross(const Crossing& crossing) {
  CrossCovered(crossing);
  if (crossing.button.empty()) return;
  if (crossing.action.empty()) return CrossOpenedTwice(crossing);
  server.Refuse(crossing.action);
  CrossRefused(crossing);
  CrossSilent(crossing);
  server.Refuse("");
  CrossAskedTwice(crossing);
}

void HubTest::CoverAndComeBack() {
  TendrilManager& screens = App().GetUIManager().GetTendrilManager();
  const Ref<TendrilCollection> cover = &screens.PushTendrilCollection("test.cover");
  Pass(0.3f);
  if (cover && screens.Current() == cover) screens.PopTendrilCollections(1);
  EXPECT_TRUE(Settle());
}

void HubTest::Open(const Crossing& crossing) {
  if (crossing.open) crossing.open();
  EXPECT_TRUE(Settle());
}

int32_t HubTest::Leave(const Crossing& crossing) {
  EXPECT_TRUE(Settle());
  Until([] { return Screen::Flaws().empty(); });  // what has just come into view still loads its picture
  EXPECT_EQ(Screen::Flaws(), Lines());
  if (crossing.leave) crossing.leave();
  const int32_t presses = GoHome();
  EXPECT_EQ(std::exchange(problems, {}), Lines());
  return presses;
}

void HubTest::CrossCovered(const Crossing& crossing) {
  SCOPED_TRACE("covered and woken");
  Open(crossing);
  const Lines before = TextsWithoutDigits();
  CoverAndComeBack();
  if (crossing.woken) {
    crossing.woken();
  } else {
    EXPECT_EQ(TextsWithoutDigits(), before);
  }
  Leave(crossing);
}

void HubTest::CrossRefused(const Crossing& crossing) {
  SCOPED_TRACE("refused");
  Open(crossing);
  const auto purse = Purse(App().GetProfile().ProfileData());
  const int32_t before = server.Answered(crossing.action);
  Tap(crossing.button);
  EXPECT_TRUE(Until([&] { return server.Answered(crossing.action) > before; }))
      << "nobody asks for the action";
  EXPECT_TRUE(Settle());
  EXPECT_EQ(Purse(App().GetProfile().ProfileData()), purse);
  if (crossing.refused) crossing.refused();
  Leave(crossing);
}

// The reply finds that whoever asked is gone.
void HubTest::CrossSilent(const Crossing& crossing) {
  SCOPED_TRACE("left and covered while the server is silent");
  Open(crossing);
  const Vec2 button = Reach(crossing.button);
  server.SetSilent(true);
  TapAt(button);
  Back();
  CoverAndComeBack();
  server.SetSilent(false);
  Leave(crossing);
}

void HubTest::CrossAskedTwice(const Crossing& crossing) {
  SCOPED_TRACE("tapped twice, and again while the server is silent");
  Open(crossing);
  const Vec2 button = Reach(crossing.button);
  const int32_t before = server.Answered(crossing.action);
  server.SetSilent(true);
  TapAt(button, 2);
  for (float time = 0; time < silence; time += 0.1f) Step(0.1f);
  if (App().IsBusyConnecting()) TapAt(button);
  server.SetSilent(false);
  EXPECT_TRUE(Until([&] { return server.Answered(crossing.action) > before; }));
  EXPECT_TRUE(Settle());
  EXPECT_EQ(server.Answered(crossing.action) - before, 1);
  if (crossing.done) crossing.done();
  Leave(crossing);
}

void HubTest::CrossOpenedTwice(const Crossing& crossing) {
  SCOPED_TRACE("tapped twice");
  Open(crossing);
  Tap(crossing.button);
  if (crossing.done) crossing.done();
  const int32_t wayHome = Leave(crossing);
  Open(crossing);
  TapAt(Reach(crossing.button), 2);
  EXPECT_LE(Leave(crossing), wayHome) << "something has opened twice";
}
