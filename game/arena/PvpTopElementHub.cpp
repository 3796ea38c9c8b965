#include "game/arena/PvpTopElementHub.h"

#include "engine/device/Culture.h"
#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/Label.h"
#include "engine/toolkit/Sprite.h"
#include "game/arena/PvpUIController.h"
#include "game/common/App.h"
#include "game/common/OstrelApp.h"
#include "game/ui/kit/cards/HelpersHeroCards.h"
#include "game/ui/kit/tooltips/InspectTooltipHub.h"

static const Json::Registered<PvpTopElementHub> registered;

void PvpTopElementHub::Describe(Type<PvpTopElementHub>& type) {
  type.Base<Component>();
  JSON_FIELDS(PvpTopElementHub, heroPicker, playerName, playerLevel, leagueName, vpCount,
              leaderboardPositionText, leagueIcon, leaderboardPositionIcon, rowBg, Inspect);
  type.Operation("InspectPlayer", &PvpTopElementHub::InspectPlayer);
}

void PvpTopElementHub::Setup(const PvPMatchManager::LeaderboardRank& place) {
  _leaderboardRankData = place;
  playerName->SetText(place.CharacterName);
  playerLevel->SetText(PvpUIController::LevelText(place.CharacterLevel));
  vpCount->SetText(Culture::Format(place.PlayerVp.Value));
  leagueIcon->SetSpriteName(place.LeagueIcon);
  leagueName->SetText(T(place.LeagueName));
  leaderboardPositionText->SetText(Culture::Format(place.LeaderboardPlayerRank));
  PvpUIController::ShowRankIcon(*leaderboardPositionIcon, place.LeaderboardPlayerRank);
  if (place.CharacterLeader) {
    const Ref<Object> card = Helpers::AddSimpleCharacterUItoComponent({*place.CharacterLeader}, heroPicker,
                                                                      place.CharacterLeaderProtoId, false);
    card->Get<BoxCollider>()->SetEnabled(false);  // taps must reach the widget behind it
  }
  if (App().GetPvpUIController().GetCurrentLeaderboardRank() == place.LeaderboardPlayerRank)
    rowBg->SetSpriteName("container_selected_pvp");
}

void PvpTopElementHub::InspectPlayer() {
  PvpUIController& arena = App().GetPvpUIController();
  const std::string& userId = _leaderboardRankData.UserId;
  Inspect->Setup(_leaderboardRankData.CharacterName, userId, "pvp_topHeroes_inspect",
                 {&arena, [&arena, userId] { arena.InspectPlayer(userId); }}, {}, {});
}
