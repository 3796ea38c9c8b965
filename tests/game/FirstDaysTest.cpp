// Plays a newcomer's first days: the packaged game with the real server, by touch only. The player gets no
// help, skips nothing and taps only on what can be reached. The table below says what to find by which day.
#include "engine/toolkit/Sprite.h"
#include "game/battle/hud/CombatAffinityIndicatorController.h"
#include "game/cellar/ServerTime.h"
#include "game/data/config/AllianceConfigManager.h"
#include "game/hub/SkyholmEdgeArrow.h"
#include "game/ui/kit/currency/CurrencyButton.h"
#include "tests/game/tutorial/Fixtures.h"

namespace {

struct FirstDaysTest : TutorialTest {
  struct Feature {
    int32_t day;       // the player must have been there by then
    const char* door;  // in the hub: the name of a button or a room
    const char* name;
    bool (FirstDaysTest::*visit)();  // false if the player should come back later
  };
  static const std::vector<Feature> features;

  // --- what the player sees

  static bool Sees(const std::string& name) {
    return std::ranges::any_of(Screen::Named(name),
                               [](const Ref<Object>& one) { return Screen::Obstacle(*one).empty(); });
  }
  static bool CanPay(const std::string& name) {
    return Sees(name) && Screen::Named(name).front()->Get<CurrencyButton>()->IsValid();
  }
  // The button for a battle shows how much energy it costs.
  static bool CanSetOut(const std::string& name) {
    const std::vector<Ref<Object>> price = Screen::Named(name + "/Icon/Cost");
    return Sees(name) && !price.empty() &&
           std::atoi(price.front()->Get<Label>()->Text().c_str()) <= Owns("Energy");
  }
  static bool Reads(const std::string& text) { return std::ranges::count(Screen::Texts(), text) > 0; }
  static bool IsBadged(const std::string& name) { return !Screen::Named(name + "/Badge/Shown").empty(); }
  static int64_t Owns(const char* currency) { return App().GetProfile().GetCurrency(currency); }

  // --- what the player does

  // Lessons, news and cutscenes come first. This follows them until nothing more is asked.
  void Listen() {
    const auto isAsked = [] {
      return App().GetCutsceneManager().CurrentCutscene() || App().GetPopupManager().IsDisplayingPopup() ||
             App().GetUIManager().GetHighlighted() || LabelThatSays("Tap to go on");
    };
    for (int32_t steps = 0; Settle() && (isAsked() || TakeGift()); ++steps) {
      if (steps > 60)
        throw std::runtime_error("This does not end: " + testing::PrintToString(Screen::Texts()));
      if (isAsked()) DoWhatIsAsked();
    }
  }
  // The daily gift, which is offered when the player comes home.
  bool TakeGift() {
    for (const Ref<Object>& glow : Screen::Named("LoginBonuses/Today")) {
      See("gift");
      Tap(glow->Parent()->Name());
      Pass(3);
      Tap("LoginBonuses/Close");
      return true;
    }
    return false;
  }
  void ComeHome() {
    for (int32_t steps = 0; steps < 20; ++steps) {
      Listen();
      if (Hub() && Hud()) break;
      if (Hub()) {
        Back();
      } else if (Sees("HomeButton")) {
        Input::Tap(Screen::PixelOf(*Screen::Named("HomeButton").front()));
      }
      Pass(1);
    }
    GoHome();
  }
  // The hub is wider than the screen, so this may have to drag it.
  void Enter(const std::string& room) {
    const Object& place = Hub()->GetRoom(room)->Owner();
    for (int32_t drags = 0; !Screen::Obstacle(place).empty(); ++drags) {
      if (drags > 8) throw std::runtime_error("No finger gets to " + room + ": " + Screen::Obstacle(place));
      Drag({640, 130}, std::clamp(640 - Screen::PixelOf(place).x, -500.0f, 500.0f));
    }
    const bool isLocked = !Hub()->GetRoom(room)->IsActivated();
    for (int32_t taps = isLocked ? 2 : 1; taps > 0; --taps) {  // the first tap removes the lock
      TapOnRoom(room);
      Settle();
    }
  }
  void See(const std::string& what) {
    if (!_seen.insert(_place + what).second) return;
    Pass(0.5f);  // until everything has moved in
    Look("day" + std::to_string(_day) + "-" + _place + what);
  }

  void Visit(const Feature& feature) {
    SCOPED_TRACE(feature.name);
    ComeHome();
    const int64_t gold = Owns("HeroPoints");
    if (Hub()->GetRoom(feature.door)) {
      Enter(feature.door);
    } else {
      Tap(std::string("SkyholmV2UI/") + feature.door);
    }
    const bool showsSomething = !Hud() || App().GetPopupManager().IsDisplayingPopup();
    EXPECT_TRUE(showsSomething || Owns("HeroPoints") > gold) << "it leads nowhere";
    See(feature.name);
    _place = feature.name + std::string("-");
    const bool hasBeenThere = (this->*feature.visit)();
    _place.clear();
    ComeHome();
    EXPECT_EQ(problems, std::vector<std::string>());
    if (!hasBeenThere) return;
    EXPECT_LE(_day, feature.day);
    _visited.insert(feature.door);
  }
  // Collects every button in the hub that can be tapped, and all rooms.
  void NoteDoors() {
    for (const Ref<SkyholmRoom>& room : World::FindAll<SkyholmRoom>()) _doors.insert("/" + room->roomName);
    for (const Ref<UIButton>& button : Hud()->Owner().GetAllInTree<UIButton>()) {
      const bool isArrow = !!button->Owner().GetInParents<SkyholmEdgeArrow>();  // only turns the view
      if (!isArrow && Screen::Obstacle(button->Owner()).empty()) _doors.insert(button->Owner().Path());
    }
    _doors.erase("/MapRoom");  // entered through the ship
  }
  bool HasGoneThrough(const std::string& door) const {
    return std::ranges::any_of(_visited,
                               [&](const std::string& known) { return door.ends_with("/" + known); });
  }
  static bool IsOpen(const Feature& feature) {
    if (const Ref<SkyholmRoom> room = Hub()->GetRoom(feature.door))
      return room->IsActivated() || room->PlayerMeetsRoomRequirements() == SkyholmRoom::RequirementState::Met;
    const bool isClosed = std::string_view(feature.door).starts_with("Alliance") &&
                          Player().Level < App().GetAllianceConfigManager().allianceCreationMinimumLevelReq;
    return !isClosed && Sees(std::string("SkyholmV2UI/") + feature.door);
  }

  // --- battles

  // Leaves out heroes whom the rules of the battle exclude, and swaps the weakest for a stronger one if
  // possible. Then the battle runs automatically, at full speed. Returns whether it was won.
  bool FightOut() {
    Settle();
    std::string weakest = "Slot1";
    for (const std::string slot : {"Slot1", "Slot2", "Slot3", "Slot4"}) {
      const std::vector<Ref<Object>> mark = Screen::Named(slot + "/Modifier");
      if (!mark.empty() && mark.front()->Get<Sprite>()->SpriteName() == "icon_stop_versus") {
        Tap(slot + "/Card");
      } else if (Power(slot) < Power(weakest)) {
        weakest = slot;
      }
    }
    FillPlaces();
    if (!Bench().empty() && Power("Tray/" + Bench()) > Power(weakest)) Tap(weakest + "/Card");
    FillPlaces();
    if (!World::FindFirst<CurrencyButton>()->IsEnableState()) Tap("Slot4/Card");  // one hero too many
    Tap("Costbutton");
    return WatchBattle();
  }
  static int32_t Power(const std::string& card) {
    const std::vector<Ref<Object>> label = Screen::Named(card + "/Power");
    return label.empty() ? 0 : std::atoi(label.front()->Get<Label>()->Text().c_str());
  }
  void FillPlaces() {
    while (!Screen::Named("Next").empty()) {
      const std::string hero = Bench();
      if (hero.empty()) break;
      Tap("Tray/" + hero);
    }
  }
  bool WatchBattle() {
    const bool byHand = std::exchange(_aims, false);
    AwaitBattle();
    if (State() == TurnBasedCombatState::StateKey) {
      if (Model().GetPlayerPrefsAnimationSpeed() < 2) Tap("Fast Button");
      if (byHand) AimForHimself();
      if (Chooser()) Tap("Auto Button");
      AwaitEnd();
    }
    Pass(3);
    const bool isWon = Model().BattleResults()->Conquered;
    Listen();
    See(isWon ? "victory" : "defeat");
    _hasEndedChapter |= Sees("NextChapterButton");
    return isWon;
  }
  // Attacks only targets without a gray cross, until no target has one.
  void AimForHimself() {
    for (bool wasCrossed = false, isCrossed = false; Chooser() && (isCrossed || !wasCrossed); AwaitChoice()) {
      Pass(0.4f);
      isCrossed = false;
      std::string open;
      for (const auto& mark : World::FindAll<CombatAffinityIndicatorController>()) {
        if (!mark->arrowSprite->On() || mark->arrowSprite->FinalAlpha() < 0.5f) continue;
        const bool isUseless = mark->arrowSprite->SpriteName() == "target_useless";
        isCrossed |= isUseless;
        if (!isUseless) open = mark->GetCombatantId();
      }
      wasCrossed |= isCrossed;
      for (const auto& bar : World::FindAll<CharacterStatusEffect>()) {
        if (bar->GetCombatantId() == open) Input::Tap(Screen::PixelOf(bar->Owner()));
      }
      Pass(0.2f);
    }
  }
  static std::string Bench() {
    for (const Ref<Object>& list : Screen::Named("Tray/Heroes")) {
      for (const auto& card : list->Children()) {
        const bool isHere = card->Active() && Screen::Named(card->Name() + "/Lock").empty();
        if (isHere && Screen::Obstacle(*card).empty()) return card->Name();
      }
    }
    return "";
  }

  // Fights in the campaign up to a new level or a defeat. After a defeat, it fights where heroes improve, or
  // the same battle again if the game blames Auto. False if energy has run out.
  bool GoOn() {
    const int32_t level = Player().Level;
    std::string next = _isBeaten ? FindBattle() : FindRoad();
    while (CanSetOut(next)) {
      Tap(next);
      Listen();
      const bool isWon = FightOut(), isWiser = Player().Level > level;
      next = isWon ? "NextButton" : "ReplayButton";
      _aims = Reads("Take aim yourself");
      if (_aims) continue;
      _isBeaten = !isWiser && (_isBeaten || !isWon);
      if (_isBeaten || isWiser || !Sees("NextButton")) return true;
    }
    return false;
  }
  std::string FindRoad() {
    ComeHome();
    Enter("CampaignRoom");
    Listen();
    return "FightButton";
  }
  std::string FindBattle() {
    ComeHome();
    Tap("SkyholmV2UI/Heroes");
    Listen();
    // Only the page of a hero who still lacks shards says where to find them.
    for (const std::string hero : {"brannoch", "ashka", "selwyn", "pell"}) {
      Tap("View/Heroes/" + hero);
      Listen();
      if (Sees("Ways/Find")) break;
      Back();
      Listen();
    }
    if (!Sees("Ways/Find")) return FindRoad();
    Tap("Ways/Find");
    See("where-to-find");
    if (CanPay("Places/Sweep")) {
      Tap("Places/Sweep");
      Pass(3);  // may bring a new level
      Listen();
      See("swept");
    }
    return "Places/Fight";
  }

  // --- what the player does in each place

  bool Heroes() {
    Listen();
    while (Sees("View/Heroes/Unlock")) {
      Tap("View/Heroes/Unlock");
      Listen();
      See("joined");
      Back();
      Listen();
    }
    for (const std::string hero : {"brannoch", "ashka", "selwyn", "pell"}) {
      if (!IsBadged("View/Heroes/" + hero)) continue;
      Tap("View/Heroes/" + hero);
      Listen();
      if (IsBadged("Level/Open")) {
        Tap("Level/Open");
        Listen();
        if (!CanPay("Level/Pay")) Tap("Learn/Auto");
        if (CanPay("Level/Pay")) {
          Tap("Level/Pay");
          Tap("LevelUpStats/Frame/Ok");
        }
        Listen();
      }
      See(hero);
      Equip();
      for (int32_t steps = 0; steps < 4 && Screen::Named("View/Heroes").empty(); ++steps) {
        Back();
        Listen();
      }
    }
    return true;
  }
  // Keeps enough gold to open the hall of legends.
  void Equip() {
    const auto isRich = [] { return Owns("HeroPoints") > (Player().Level > 8 ? 3000 : 1000); };
    if (isRich() && CanPay("Rank/RankUp/Button")) {
      Tap("Rank/RankUp/Button");
      Tap("RankUpStats/Frame/Ok");
      Listen();
    }
    for (const std::string piece : {"1", "2", "3", "4"}) {
      const std::vector<Ref<Object>> mark = Screen::Named("Gear/Mark" + piece);
      if (mark.empty() || mark.front()->Get<Sprite>()->SpriteName() != "icon_positive_versus" || !isRich())
        continue;
      Tap("Gear/Piece" + piece);
      Listen();
      if (CanPay("GearPopup/Craft")) Tap("GearPopup/Craft");
      if (Sees("GearPopup/Close")) Tap("GearPopup/Close");
    }
    if (CanPay("Gear/Raise")) Tap("Gear/Raise");
    Listen();
    if (!isRich() || !IsBadged("Abilities")) return;
    Tap("Abilities/heroability1");
    Listen();
    if (Sees("Grid/LevelUpButton")) Tap("Grid/LevelUpButton");
    See("move");
    if (CanPay("Next/UpgradeButton")) Tap("Next/UpgradeButton");
  }
  bool Teams() {
    Listen();
    if (!Bench().empty()) Tap("Tray/" + Bench());
    See("full");
    return true;
  }
  bool Missions() {
    for (const std::string tab : {"Daily", "Story", "Achievements"}) {
      Listen();
      if (Sees("Tabs/" + tab)) Tap("Tabs/" + tab);
      See(tab);
      for (int32_t rewards = 0; rewards < 20 && TapWord("Collect"); ++rewards) {
        Pass(1);
        if (!Sees("Rewards/Frame/CollectButton")) Listen();
      }
    }
    return true;
  }
  bool Market() {
    Listen();
    if (!Sees("Offer/Buy")) return true;
    Tap("Offer/Buy");
    EXPECT_TRUE(Until([] { return Sees("Unwrap/BackButton"); }));
    See("parcel");
    Tap("Unwrap/BackButton");
    return true;
  }
  bool Letters() {
    Tap("welcome");
    See("letter");
    TapWord("Take it");
    Listen();
    Tap("Tabs/Bonuses");
    See("every-day");
    Tap("Tabs/News");
    See("news");
    Tap("Tabs/Forums");
    See("signposts");
    return true;
  }
  bool Chat() {
    Tap("View/Input");
    Input::Type("Hello");
    Tap("Send");
    EXPECT_TRUE(Until([] { return Reads(App().GetProfile().ProfileData().Name + ": Hello"); }));
    See("said");
    return true;
  }
  bool Wheel() {
    Tap("Free");
    EXPECT_TRUE(Until([] { return Sees("Take"); }));
    See("prize");
    Tap("Take");
    return true;
  }
  bool Event() {
    Listen();
    if (!TapWord("Go there")) return false;
    Listen();
    See("map");
    if (CanSetOut("FightButton")) {
      Tap("FightButton");
      FightOut();
    }
    return true;
  }
  bool Arena() {
    Listen();
    if (!Sees("Rows/Match/Victory/Fight")) TapWord("Go there");
    Settle();
    if (Sees("Frame/First")) Tap("Frame/Close");
    Listen();
    if (!Sees("Rows/Match/Victory/Fight")) Back();  // if the lesson has opened an opponent's card
    See("arena");
    Tap("Rows/Match/Victory/Fight");
    FightOut();
    return true;
  }
  bool Survival() {
    Listen();
    Tap("Info/Fight");
    FillPlaces();
    See("versus");
    Tap("FightButton");
    WatchBattle();
    return true;
  }
  bool Alliance() {
    Listen();
    Tap("Entries/Join");
    ComeHome();
    Tap("SkyholmV2UI/Alliance");
    Listen();
    See("member");
    Tap("Missions");
    See("missions");
    return true;
  }
  // If there is too little in the well, a pop-up says so.
  bool Well() { return !App().GetPopupManager().IsDisplayingPopup(); }
  bool LookOn() {
    Listen();
    return true;
  }

  // Taps on the first button with this text that can be reached.
  bool TapWord(const std::string& word) {
    for (const Ref<Label>& label : Screen::Root().GetAllInTree<Label>()) {
      if (label->Text() != word || !label->Owner().Active()) continue;
      const Ref<UIButton> button = label->Owner().GetInParents<UIButton>();
      if (!button || !Screen::Obstacle(button->Owner()).empty()) continue;
      Input::Tap(Screen::PixelOf(button->Owner()));
      Pass(0.1f);
      return Settle();
    }
    return false;
  }

  // The player plays at noon and in the evening.
  void ComeBackLater() {
    ComeHome();
    const bool isEvening = _sittings++ % 2 == 1;
    if (isEvening) ++_day;
    server.RestartAt(ServerTime::Now + (isEvening ? 17 : 7) * 3600);
    App().Relaunch();
    Step(0.02f);
    ASSERT_TRUE(Until(IsBooted));
  }
  void LookAround() {
    ComeHome();
    NoteDoors();
    for (const Feature& feature : features) {
      if (!_visited.contains(feature.door) && IsOpen(feature)) Visit(feature);
    }
  }

  // Collects the rewards of missions, and improves the heroes.
  void Earn() {
    if (IsBadged("SkyholmV2UI/Missions")) {
      Tap("SkyholmV2UI/Missions");
      Missions();
      ComeHome();
    }
    Tap("SkyholmV2UI/Heroes");
    Heroes();
    ComeHome();
  }
  template <class F>
  bool IsMissing(F isMeant) const {
    return std::ranges::any_of(features, [&](const Feature& feature) {
      return !_visited.contains(feature.door) && isMeant(feature);
    });
  }

  int32_t _day = 1, _sittings = 0;
  bool _isBeaten = false;  // and trains until the next level
  bool _aims = false;      // in the next battle, because Auto lost the last one
  bool _hasEndedChapter = false;
  std::string _place;  // prefix for the names of the pictures
  std::set<std::string> _doors, _visited, _seen;
};

const std::vector<FirstDaysTest::Feature> FirstDaysTest::features = {
    {1, "Heroes", "heroes", &FirstDaysTest::Heroes},
    {1, "HeroesRoom", "company", &FirstDaysTest::Heroes},
    {1, "Teams", "teams", &FirstDaysTest::Teams},
    {1, "SuperteamsRoom", "yard", &FirstDaysTest::Teams},
    {1, "Missions", "missions", &FirstDaysTest::Missions},
    {1, "MissionsRoom", "board", &FirstDaysTest::Missions},
    {1, "Store", "market", &FirstDaysTest::Market},
    {1, "Inbox", "letters", &FirstDaysTest::Letters},
    {1, "Chat", "chat", &FirstDaysTest::Chat},
    {1, "AnchorTopRight/Sprite", "options", &FirstDaysTest::LookOn},
    {1, "Player", "name", &FirstDaysTest::LookOn},
    {1, "DailySpinRoom", "wheel", &FirstDaysTest::Wheel},
    {1, "GachaMomentRoom", "night-market", &FirstDaysTest::LookOn},
    {1, "DailyDripRoom", "well", &FirstDaysTest::Well},
    {1, "LiveEventsRoom", "signpost", &FirstDaysTest::Event},
    {1, "Events/Icon", "events", &FirstDaysTest::LookOn},
    {1, "MapTerminalRoom", "arena-gate", &FirstDaysTest::Arena},
    {1, "Tournament", "tournaments", &FirstDaysTest::LookOn},
    {1, "SpecialOffer", "special-offer", &FirstDaysTest::LookOn},
    {1, "CampaignRoom", "road", &FirstDaysTest::LookOn},
    {2, "Alliance", "alliances", &FirstDaysTest::Alliance},
    {2, "AllianceMissions", "alliance-missions", &FirstDaysTest::LookOn},
    {2, "CharacterEventsRoom", "fair", &FirstDaysTest::Event},
    {3, "SurvivalModeRoom", "long-table", &FirstDaysTest::Survival},
    {7, "LegendaryEventsRoom", "hall", &FirstDaysTest::Event},
};

TEST_F(FirstDaysTest, LeadThroughEveryDoor) {
  FollowUntil("the end of the tutorial", [&] {
    if (State() == TurnBasedCombatState::StateKey && !Chooser()) AwaitBattle();
    return App().GetFTUEManager().IsFTUEComplete();
  });
  const auto hasMoreToSee = [&](auto isMeant) { return !_hasEndedChapter || IsMissing(isMeant); };
  for (; _day < 8 && hasMoreToSee([](const Feature&) { return true; }); ComeBackLater()) {
    do {
      LookAround();
      Earn();
    } while (hasMoreToSee([](const Feature& feature) { return !IsOpen(feature); }) && GoOn());
  }
  for (const std::string& door : _doors)
    EXPECT_TRUE(HasGoneThrough(door)) << door << " is a door, too: add it to the features";
  EXPECT_EQ(_visited.size(), features.size());
  EXPECT_TRUE(_hasEndedChapter);
}

}  // namespace
