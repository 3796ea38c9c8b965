#pragma once

#include "game/cellar/Listening.h"
#include "game/heroes/profile/HeroProfilePart.h"

class Label;

// On a hero's page: the way to begin anew, and the choice of looks. Only legends have them.
class HeroPrestigePart final : public HeroProfilePart {
 public:
  static void Describe(Type<HeroPrestigePart>& type);

  void Setup(const CharacterInstance& hero) override;
  void UpdateLegendaryBackGround() override { UpdateView(); }

 private:
  void UpdateView();
  void OpenPrestigeHub();
  void OnChangeSkinClicked();

  Ref<Object> prestigeButton, changeSkinButton, changeSkinLock;
  Ref<Label> prestigeLabel;

  std::string _characterProtoId;
  Listening _heard;
};
