#pragma once

#include "game/profile/Profile.h"
#include "game/profile/SuperteamManager.h"
#include "game/teams/TeamScreens.h"
#include "game/ui/kit/cards/HeroList.h"
#include "tests/game/heroes/Company.h"
#include "tests/game/hub/Fixtures.h"

// A player with teams. Heroes are named by their prototypes, and an empty place is "".
class TeamsTest : public HubTest {
 protected:
  using Names = std::vector<std::string>;
  using HubTest::HubTest;

  static Profile& Player() { return App().GetProfile(); }

  static Names Team(int32_t index = 0) {
    Names names;
    for (const auto& hero : TeamScreens::SlotsOf(Player(), index))
      names.push_back(hero ? hero->ProtoID() : "");
    return names;
  }
  static Names Offered() {
    Names names;
    for (const auto& card : World::FindFirst<HeroList>()->ShownCards())
      names.push_back(card->GetCharacterPrototypeID());
    std::erase_if(names, std::not_fn(IsOldFriend));
    return names;
  }
  void LoadThePlayerAnew() {
    Player().SendProfileTransaction("UserController", "UserInit", {}, {}, WhenRefused::Note());
    EXPECT_TRUE(Settle());
  }
  // Works only while no screen for teams is open.
  Names TeamOnTheServer(int32_t index = 0) {
    EXPECT_TRUE(Settle());
    Player().SuperteamManager().Reset();
    LoadThePlayerAnew();
    Player().SuperteamManager().UpdateLocalCopy();
    return Team(index);
  }
};
