#pragma once

#include "engine/objects/Object.h"
#include "game/cellar/Fields.h"
#include "game/ui/kit/badges/BadgeContexts.h"

class Label;

// The small counter on a button or card. It knows only the name of its definition. The screen sets it up with
// what it counts, or sets its text directly.
class BadgeBehaviour final : public Component {
 public:
  static void Describe(Type<BadgeBehaviour>& type);

  // For code that mirrors the badge. Teardown clears them.
  Action<bool> onEnabledStateChanged;
  Action<const std::string&> onValueChanged;

  const std::string& NodeName() const { return nodeName; }
  bool IsEnabled() const { return Owner().ActiveSelf(); }

  void Setup(const BadgeContext& context = nullptr);
  void Refresh(const BadgeContext& context = nullptr);
  void Teardown();

  void SetEnabled(bool enabled);  // shows or hides it; the component's own switch is Component::SetEnabled
  void SetValue(const std::string& text);

  void OnDestroyed() override { Teardown(); }

 private:
  BadgeId nodeName;
  Ref<Object> root;
  Ref<Label> label;
};
