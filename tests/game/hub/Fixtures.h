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

// A player who has just arrived in the hub, with the real server. The test fails if there is an error in the
// log, or if a price or a reward differs from what the screen said (Ledger.h).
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
  // Waits until nothing has been requested, loaded or switched for a moment. False if that never happens.
  bool Settle();

  // --- touch. Names work as in Screen::Named.
  // Waits for the object, scrolls to it, taps on it and settles. Fails and throws if it cannot be reached.
  void Tap(const std::string& name);
  Vec2 Reach(const std::string& name);  // the same without the tap; returns its pixel
  static Vec2 PixelOf(const std::string& roomName) {
    return Screen::PixelOf(Hub()->GetRoom(roomName)->Owner());
  }
  void TapOnRoom(const std::string& roomName);
  void Drag(Vec2 from, float pixels);
  void Push(PadButton button);
  void Back();
  void MeetWhoArrives();  // taps through the scene of a hero who has just been won
  int32_t GoHome();  // presses the back key until the hub is usable; returns how often

  // --- what is on the screen
  bool Says(const std::string& text);          // waits for this text; if there is none, prints all others
  static bool Reads(const std::string& part);  // whether any visible text contains this part now

  // --- what usually breaks screens (Crossings.cpp)
  struct Crossing {
    std::function<void()> open;  // goes from the hub to the screen, or to the pop-up that has the button
    std::string button;          // opens something, or sends a request to the server
    std::string action;          // the server's action, if the button sends a request
    // Further checks, which run while the screen is still open. Without `woken`, a screen that was covered
    // must show the same texts as before.
    std::function<void()> woken, refused, done;
    std::function<void()> leave;  // for screens that the back key does not close
    // `change` makes a change on the screen that is not sent to the server at once. `kept` checks that it is
    // still there after the game was minimized or closed with this screen open.
    std::function<void()> change, kept;
  };
  // Opens the screen from the hub several times, and returns. Each time something else happens: it is covered
  // and woken; a pop-up comes while it closes; all requests are refused while it opens; the game is
  // minimized, or closed; a new day begins. Then the action is refused, and the screen is closed and covered
  // while the server is silent. Last, a double tap on the button must count once. So an action succeeds
  // exactly once.
  void Cross(const Crossing& crossing);
  void CoverAndComeBack();  // destroys all open screens, and makes them again
  void PutAway(float seconds);
  void CloseAndStartAgain();
  void HearThatItIs(int64_t serverTime);  // the server tells the game this time
  void TurnTheDay() { HearThatItIs(Moment::EndOfDay() + 1); }
  void ComeTo(int64_t serverTime);  // the time comes without a message from the server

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
