#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Event.h"

class CombatantInstance;
class EventManager;
class FloatersUIController;
class GlobalConfigManager;
class ProgressBar;
struct ShowValidTargetEventData;
struct ShownHealthData;

// Something that hangs over one combatant, from the performer's coming to its going. Unless it says
// otherwise, it hides during a cinematic shot, and with the dead as long as no chosen move can reach them.
class CombatHudElement : public Component, public IEventListener {
 public:
  static void Describe(Type<CombatHudElement>& type);

  struct Bearer {
    const CombatantInstance& combatant;
    Object& model3D;
    float segmentsAverage;  // of everybody's full health
  };

  void AttachToCombatant(const Bearer& bearer);  // once
  const std::string& GetCombatantId() const { return _id; }

  bool HandleEvent(const IEvent& event) final;
  void OnDestroyed() override;

 protected:
  static constexpr float fadeTime = 0.14f;
  static const GlobalConfigManager& Config();
  // All bars move at one pace. Gives the seconds that it takes.
  static float Glide(ProgressBar& bar, float to, bool atOnce);

  virtual void OnAttached(const Bearer& bearer) = 0;
  // What it has asked to hear besides the events below.
  template <class T>
  void Listen(EventName<T> event) {
    Listen(event.name);
  }
  virtual void OnEvent(const IEvent&) {}
  // What the event says of this combatant; null if it is another one, or about somebody else.
  const ShownHealthData* Own(const IEvent& event, EventName<ShownHealthData> name) const;

  virtual void OnDied();
  virtual void OnRevived();
  virtual void OnCinematicStarted() { SetVisible(false, true); }
  virtual void OnCinematicEnded() { SetVisible(true, false); }
  virtual void OnValidTargets(const ShowValidTargetEventData& targets);

  // Forced, it happens at once, and to the dead too.
  virtual void SetVisible(bool visible, bool force);
  bool IsDead() const { return _isDead; }
  bool InCinematic() const { return _inCinematic; }

 private:
  void Listen(std::string_view event);

  Ref<Object> shown;  // what fades; hidden in the layout

  std::string _id;
  bool _isDead = false, _inCinematic = false;
  Ref<EventManager> _events;
  std::vector<std::string_view> _heard;
  Ref<FloatersUIController> _floaters;
  int32_t _floaterID = 0;
};
