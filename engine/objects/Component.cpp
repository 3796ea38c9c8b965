#include "engine/objects/Component.h"

#include "engine/base/Log.h"
#include "engine/objects/World.h"

void Component::Describe(Type<Component>& type) {
  type.Field("enabled", &Component::_enabled);
}

void Component::SetEnabled(bool enabled) {
  if (_enabled == enabled) return;
  _enabled = enabled;
  if (enabled && _owner->Active() && _created) SwitchOn();
  if (!enabled) SwitchOff();
}

void Component::SwitchOn() {
  if (_on || _destroyed) return;
  _on = true;
  if (!_started) World::AwaitStart(*this);
  Guarded([&] { OnSwitchedOn(); }, [&] { return Place(); });
}

void Component::SwitchOff() {
  if (!_on) return;
  _on = false;
  Guarded([&] { OnSwitchedOff(); }, [&] { return Place(); });
}

std::string Component::Place() const {
  return _class->Name() + " on " + _owner->Path();
}
