#pragma once

#include "game/shell/BaseApp.h"

// Waits until the player has accepted the terms, where the law requires this.
class PhaseGDPRAccept final : public Phase {
 public:
  static void OnGDPRAccepted();  // by the consent pop-up, once the server has noted it

  void Setup(BaseApp& hostApp) override;
  void Teardown(BaseApp&) override {}
  PhaseResponse Update(BaseApp&) override {
    return accepted ? PhaseResponse::Finished : PhaseResponse::Normal;
  }

 private:
  static inline bool accepted = false;
};
