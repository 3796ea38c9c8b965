#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Listening.h"

class CombatantInstance;
class FloatersUIController;
class GlobalConfigManager;
class ProgressBar;
struct ShowValidTargetEventData;

// Something that floats over one combatant, for as long as its performer exists. By default it is hidden
// during cinematic shots, and while the combatant is dead, unless the chosen move can reach it.
class CombatHudElement : public Component {
 public:
  static void Describe(Type<CombatHudElement>& type);

  struct Bearer {
    const CombatantInstance& combatant;
    Object& model3D;
    float segmentsAverage;  // the average full health of all combatants
  };

  void AttachToCombatant(const Bearer& bearer);  // call this only once
  const std::string& GetCombatantId() const { return _id; }

  void OnDestroyed() override;

 protected:
  static constexpr float fadeTime = 0.14f;
  static const GlobalConfigManager& Config();
  // All bars move at the same speed. Returns the duration in seconds.
  static float Glide(ProgressBar& bar, float to, bool atOnce);

  virtual void OnAttached(const Bearer& bearer) = 0;
  template <class T>
  void Hear(EventName<T> event, std::type_identity_t<Heard<const T&>> heard) {
    _heard.On(*_events, event, std::move(heard));
  }
  // Only for events about this combatant.
  template <class T>
  void HearOwn(EventName<T> event, std::type_identity_t<Heard<const T&>> heard) {
    Hear(event, {this, [this, heard = std::move(heard)](const T& said) {
                   if (said.CombatantID == _id) heard(said);
                 }});
  }

  virtual void OnDied();
  virtual void OnRevived();
  virtual void OnCinematicStarted() { SetVisible(false, true); }
  virtual void OnCinematicEnded() { SetVisible(true, false); }
  virtual void OnValidTargets(const ShowValidTargetEventData& targets);

  // With `force` it happens at once, and even if the combatant is dead.
  virtual void SetVisible(bool visible, bool force);
  void Fade(bool visible, float seconds);
  bool IsDead() const { return _isDead; }
  bool InCinematic() const { return _inCinematic; }

 private:
  void Listen();

  Ref<Object> shown;  // the part that fades; hidden in the layout

  std::string _id;
  bool _isDead = false, _inCinematic = false;
  Ref<EventManager> _events;
  Ref<FloatersUIController> _floaters;
  int32_t _floaterID = 0;
  Listening _heard;
};
