#pragma once

#include "engine/objects/Layout.h"
#include "engine/physics/BoxCollider.h"
#include "game/cellar/Moment.h"
#include "game/hub/CharacterSpawner.h"
#include "game/hub/RoomUIController.h"
#include "game/hub/SkyholmState.h"
#include "game/hub/screen/SkyholmUIController.h"
#include "game/ui/framework/flow/FlowManager.h"
#include "tests/game/app/BootFixture.h"
#include "tests/game/hub/Ledger.h"
#include "tests/game/ui/Screen.h"

// A player who has just arrived in the hub, with the real server behind it. An error in the log fails the
// test, and so does a price or a reward that is not what the screen said (Ledger.h).
//
//   struct ShopTest : HubTest {
//     ShopTest() : HubTest("rich", R"({"Level": 7})") {}
//   };
//   TEST_F(ShopTest, APackIsBought) {
//     Cross({.open = [&] { Tap("Store"); }, .button = "Pack/Buy", .action = "PurchaseProduct"});
//     Tap("Store");
//     Look("store");
//   }
class HubTest : public ServedBootTest {
 protected:
  explicit HubTest(const std::string& player = "new", const std::string& changes = "{}");
  void SetUp() override;
  void TearDown() override { EXPECT_EQ(problems, std::vector<std::string>()); }

  static bool IsAtRest();
  static bool IsInHub() { return IsAtRest() && Hud() && !World::FindFirst<CharacterSpawner>()->IsLoading(); }
  static bool IsInRoom() { return IsAtRest() && World::FindFirst<RoomUIController>(); }
  static Ref<SkyholmState> Hub() { return SkyholmState::Current(); }
  static Ref<SkyholmUIController> Hud() { return SkyholmUIController::GetActive(); }
  static Vec3 Eye() { return Camera::Main()->Owner().Position(); }

  Ledger ledger;

  // --- time
  void Step(float seconds) override;
  void Pass(float seconds);
  // Until nothing has been asked for, loaded or switched for a moment. False when that does not come.
  bool Settle();

  // --- hands. Names are those of Screen::Named.
  // Waits for it, scrolls to it, taps it and settles. It fails, and throws, if no finger gets there.
  void Tap(const std::string& name);
  Vec2 Reach(const std::string& name);  // the same up to the tap: its pixel
  static Vec2 PixelOf(const std::string& roomName) {
    return Screen::PixelOf(Hub()->GetRoom(roomName)->Owner());
  }
  void TapOnRoom(const std::string& roomName);
  void Drag(Vec2 from, float pixels);
  void Back();
  void MeetWhoArrives();  // taps away the scene of a hero who has just been won
  int32_t GoHome();  // by the back key, which must lead to a hub that can be played; how often it took

  // --- eyes
  bool Says(const std::string& text);          // soon; if it does not, the log tells what it says instead
  static bool Reads(const std::string& part);  // now, in whatever text can be seen

  // --- what goes wrong with screens (Crossings.cpp)
  struct Crossing {
    std::function<void()> open;  // from the hub to the screen, or to the pop-up that has the button
    std::string button;          // one that opens something, or asks the server
    std::string action;          // of the server, if the button asks for one
    // What else must hold, each run while the screen is still open. Without `woken`, a screen must come back
    // with the texts that it had.
    std::function<void()> woken, refused, done;
    std::function<void()> leave;  // for a screen that the back key does not leave
    // What the player changes on it without a word to the server, and whether it is so after the game was put
    // away, and closed, over it.
    std::function<void()> change, kept;
  };
  // Opens the screen several times, from the hub and back to it. It is covered and woken; a pop-up comes
  // while it is left; the server refuses whatever it asks for as it opens; the game is put away over it, and
  // closed; the day turns. Then its action is refused; it is left and covered while the server is silent; and
  // in the end its button is tapped twice, which must do its work once. So an action succeeds exactly once.
  void Cross(const Crossing& crossing);
  void CoverAndComeBack();  // every open screen is destroyed and made anew
  void PutAway(float seconds);
  void CloseAndStartAgain();
  void HearThatItIs(int64_t serverTime);  // from the server
  void TurnTheDay() { HearThatItIs(Moment::EndOfDay() + 1); }
  void ComeTo(int64_t serverTime);  // without a word from the server

 private:
  void TapAt(Vec2 pixel, int32_t times = 1);
  void TakeTodaysGift();
  void Open(const Crossing& crossing);
  int32_t Leave(const Crossing& crossing);
  void CrossCovered(const Crossing& crossing);
  void CrossRefused(const Crossing& crossing);
  void CrossSilent(const Crossing& crossing);
  void CrossAskedTwice(const Crossing& crossing);
  void CrossOpenedTwice(const Crossing& crossing);
  void CrossPopupWhileLeaving(const Crossing& crossing);
  void CrossRefusedWhileOpening(const Crossing& crossing);
  void CrossAway(const Crossing& crossing);
  void CrossMidnight(const Crossing& crossing);
};
