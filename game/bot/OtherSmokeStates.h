#pragma once

#include "game/bot/ISmokeToolState.h"

// Screens on which the bot can only do what is possible everywhere.

struct UnknownSmokeState final : ISmokeToolState {
  using ISmokeToolState::ISmokeToolState;
};
struct MissionsSmokeState final : ISmokeToolState {
  using ISmokeToolState::ISmokeToolState;
};
struct PvPSmokeState final : ISmokeToolState {
  using ISmokeToolState::ISmokeToolState;
};

// --- screens with more commands

class YearbookSmokeState final : public ISmokeToolState {
 public:
  using ISmokeToolState::ISmokeToolState;
  Status GoToHeroProfile() override;  // any hero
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
  Status PurchaseEnergy() override;  // for real money, if the device has a real store
  Status GoToRandomStoreTab() override;
};
