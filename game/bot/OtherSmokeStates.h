#pragma once

#include "game/bot/ISmokeToolState.h"

// Screens on which the bot can do only what works everywhere.

struct UnknownSmokeState final : ISmokeToolState {
  using ISmokeToolState::ISmokeToolState;
};
struct MissionsSmokeState final : ISmokeToolState {
  using ISmokeToolState::ISmokeToolState;
};
struct PvPSmokeState final : ISmokeToolState {
  using ISmokeToolState::ISmokeToolState;
};

// later: GoToHeroProfile and GoToHeroProfileForId, on the HeroLibraryHub
struct YearbookSmokeState final : ISmokeToolState {
  using ISmokeToolState::ISmokeToolState;
};
struct HeroProfileSmokeState final : ISmokeToolState {
  using ISmokeToolState::ISmokeToolState;
};
// later: PurchaseEnergy, by the StoreManagerV2, and GoToRandomStoreTab, on its ButtonTabs
struct StoreSmokeState final : ISmokeToolState {
  using ISmokeToolState::ISmokeToolState;
};
// later: GoToLiveChallenge, on the EventCardHubV2 of that name
struct HeroChallengeSmokeState final : ISmokeToolState {
  using ISmokeToolState::ISmokeToolState;
};
// later: SendChat, on the ChatHub
struct ChatSmokeState final : ISmokeToolState {
  using ISmokeToolState::ISmokeToolState;
};
