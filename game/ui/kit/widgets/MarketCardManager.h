#pragma once

#include "engine/objects/Object.h"

class Template;

// A figure that a widget shows. It is destroyed when its card is released.
class MarketCard : public Tracked {
 public:
  Ref<Object> TargetObject() const { return _targetObject; }

 private:
  friend class MarketCardManager;
  Ref<Object> _targetObject;
};

// Places figures between widgets, in an idle pose, and reuses their cards.
class MarketCardManager final : public Component {
 public:
  static void Describe(Type<MarketCardManager>& type);
  static Ref<MarketCardManager> Instance();        // made when it is first needed, destroyed with its scene
  static Ref<MarketCardManager> DirectInstance();  // null when there is none yet

  // Without a parent, the figure is below the manager. A missing figure gives an error and an empty card.
  Ref<MarketCard> Aquire(const Ref<Template>& figure, Quat rotation, Ref<Object> parent = nullptr);
  void Release(MarketCard& card);

 private:
  std::vector<std::unique_ptr<MarketCard>> _marketCards;
  std::vector<Ref<MarketCard>> _free;
};
