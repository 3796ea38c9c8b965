#pragma once

#include "game/cellar/Event.h"
#include "game/heroes/profile/HeroProfilePart.h"

class UIButton;

// What only few heroes can do: begin anew, and change their looks.
class PrestigeButtons final : public HeroProfilePart, public IEventListener {
 public:
  static void Describe(Type<PrestigeButtons>& type);

  void Setup(const CharacterInstance& hero) override;
  void Teardown() override;
  bool HandleEvent(const IEvent& event) override;

  void OpenPrestigeHub();
  void OnChangeSkinClicked();

 private:
  void UpdateButtons();

  Ref<UIButton> prestigeButton, changeSkinButton;
  std::string _characterProtoId;
};
