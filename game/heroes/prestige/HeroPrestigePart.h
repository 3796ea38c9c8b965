#pragma once

#include "game/cellar/Listening.h"
#include "game/heroes/profile/HeroProfilePart.h"

class Label;

// The buttons for prestige and for the hero's look, on the page of a legend.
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
