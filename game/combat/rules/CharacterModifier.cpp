#include "game/combat/rules/CharacterModifier.h"

#include "engine/base/Tracked.h"

CharacterModifier::CharacterModifier(std::shared_ptr<const ::Modifier> modifier,
                                     std::shared_ptr<const ::Lifecycle> lifecycle,
                                     ::LifecycleInstance instance)
    : Modifier(std::move(modifier)),
      Lifecycle(std::move(lifecycle)),
      LifecycleInstance(instance),
      StatModifier(IsExactly<::StatModifier>(*Modifier) ? static_cast<const ::StatModifier*>(Modifier.get())
                                                        : nullptr) {}
