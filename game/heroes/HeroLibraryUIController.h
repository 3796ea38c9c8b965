#pragma once

#include "game/profile/IProfile.h"

class OstrelApp;

// Whose heroes the screens show: the player's, or those of somebody who is looked at.
// later: the lists and counts of the hero library
class HeroLibraryUIController {
 public:
  void Setup(const OstrelApp& app) { _app = &app; }
  void Teardown() { _inspected.reset(); }

  IProfile& CurrentProfileInspecting() const;
  void SetProfileToInspect(std::shared_ptr<IProfile> profile) {
    _inspected = std::move(profile);
  }  // null: the player
  bool IsMyProfileInspecting() const;

 private:
  const OstrelApp* _app = nullptr;
  std::shared_ptr<IProfile> _inspected;
};
