#pragma once

#include "game/cellar/Event.h"
#include "game/cellar/Fields.h"
#include "game/combat/view/choreography/IChoreographyNode.h"

// Timeline nodes that affect the battle, not the movement of a figure.

// A blow lands: the targets show what the move did to them, and those whom it killed begin to fall.
class ChoreographyNodeApplyDamage final : public IChoreographyNode {
 public:
  static constexpr std::string_view TypeID = "ApplyDamage";
  static void Describe(Json::Type<ChoreographyNodeApplyDamage>& type) { type.Base<IChoreographyNode>(); }

  std::string_view Type() const override { return TypeID; }
  void OnStart(const Performance& performance) override;
};

JSON_ENUM(SpeedModifierInstigator, PlayerControlHero, PlayerControlTeam, All);

// Slow or fast motion for the whole battle.
class ChoreographyNodeApplySpeedModifier final : public IChoreographyNode {
 public:
  static constexpr std::string_view TypeID = "ApplySpeedModifier";
  static void Describe(Json::Type<ChoreographyNodeApplySpeedModifier>& type);

  int32_t frames = 0;
  float speedModifier = 1;
  SpeedModifierInstigator instigator = SpeedModifierInstigator::PlayerControlHero;  // in whose moves it works

  std::string_view Type() const override { return TypeID; }
  int32_t Frames() const override { return frames; }
  bool ShouldApply(const Performance& performance) const;
  void OnStart(const Performance& performance) override;
  void OnEnd(const Performance& performance) override;

 private:
  std::vector<int64_t> _appliedBy;  // the playbacks that have something to undo
};

// Lets the battle go on, and the player choose, while the timeline is still playing.
class ChoreographyNodeEvent final : public IChoreographyNode {
 public:
  JSON_MEMBER_ENUM(EventType, ForceInputDesired, UndoForceInputDesired);
  static constexpr std::string_view TypeID = "Event";
  static void Describe(Json::Type<ChoreographyNodeEvent>& type);

  EventType gameEvent = EventType::ForceInputDesired;

  std::string_view Type() const override { return TypeID; }
  void OnStart(const Performance& performance) override;
};

// Only tools use this. The texts of a battle come from its snapshots.
class ChoreographyNodeTextEffect final : public IChoreographyNode {
 public:
  static constexpr std::string_view TypeID = "TextEffect";
  static void Describe(Json::Type<ChoreographyNodeTextEffect>& type);

  TextId locKey;
  std::string colorName;
  SpriteId iconSpriteName;
  std::string behavior;

  std::string_view Type() const override { return TypeID; }
};

// Hides or shows the performer that plays the timeline.
class ChoreographyNodeVisibility final : public IChoreographyNode {
 public:
  static constexpr std::string_view TypeID = "Visibility";
  static constexpr EventName<bool> PerformerVisibilityChangeEvent{"PerformerVisibilityChangeEvent"};
  static void Describe(Json::Type<ChoreographyNodeVisibility>& type);

  bool visibility = false;

  std::string_view Type() const override { return TypeID; }
  void OnStart(const Performance& performance) override;
};
