#pragma once

#include "engine/objects/Object.h"

class FloatingCombatTextController;
class Template;
struct CombatText;

// Provides what floating texts need: their layout, and anchors for texts that stay where they appeared.
class CombatTextManager final : public Tracked {
 public:
  CombatTextManager();
  ~CombatTextManager() override;

  Ref<FloatingCombatTextController> CreateFloater() const;  // null if the layout is missing
  Object& GetObject();
  void PutObject(const Ref<Object>& anchor);

 private:
  Ref<Template> _floaterPrefab;
  Ref<Object> _container;
  std::vector<Ref<Object>> _pool;
};

// For a figure: shows floating texts at its "CombatTextNode".
class CombatTextPlayer final : public Component {
 public:
  static constexpr const char* DisableDamageUIKey = "DisableDamageUI";  // the key of a preference
  static void Describe(Type<CombatTextPlayer>& type) { type.Base<Component>(); }

  // With `worldSpace`, a text stays behind when the figure moves. Nothing is shown for an unknown color.
  void ShowCombatText(CombatTextManager& manager, const CombatText& text, const std::string& colorConfigName,
                      bool worldSpace = false);
  void ShowCombatText(CombatTextManager& manager, const CombatText& text, Color mainColor, Color subColor,
                      bool worldSpace = false);
  void MakeRoom();  // moves the present texts out of the way
  void Clear();     // removes them at once

 private:
  std::vector<Ref<FloatingCombatTextController>> _showing;
};
