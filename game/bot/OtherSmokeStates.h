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

// --- those with more to do

class YearbookSmokeState final : public ISmokeToolState {
 public:
  using ISmokeToolState::ISmokeToolState;
  Status GoToHeroProfile() override;  // anybody's
  Status GoToHeroProfileForId(Text characterId) override;
};

class HeroProfileSmokeState final : public ISmokeToolState {
 public:
  using ISmokeToolState::ISmokeToolState;
  Status GoToHome() override;
};

class HeroChallengeSmokeState final : public ISmokeToolState {
 public:
  using ISmokeToolState::ISmokeToolState;
  Status GoToLiveChallenge(Text cardName) override;
};

class ChatSmokeState final : public ISmokeToolState {
 public:
  using ISmokeToolState::ISmokeToolState;
  Status SendChat(Text message) override;
};

class StoreSmokeState final : public ISmokeToolState {
 public:
  using ISmokeToolState::ISmokeToolState;
  Status PurchaseEnergy() override;  // for real money, as far as the device's store is real
  Status GoToRandomStoreTab() override;
};
