#include "server/Upkeep.h"

#include "server/Inbox.h"
#include "server/LiveEvents.h"
#include "server/Missions.h"

void CatchUp(Player& player) {
  player.DailyLogin();
  LiveEvents::TakeBackExpiredProgress(player);
  Missions::Review(player);
  Inbox::Deliver(player);
}
