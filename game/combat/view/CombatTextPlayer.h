#pragma once

#include "engine/objects/Object.h"

class FloatingCombatTextController;
class Template;
struct CombatText;

// What floating texts are made of: their layout, and anchors for those that stay where they appeared.
class CombatTextManager final : public Tracked {
 public:
  CombatTextManager();
  ~CombatTextManager() override;

  Ref<FloatingCombatTextController> CreateFloater() const;  // null without the layout
  Object& GetObject();
  void PutObject(const Ref<Object>& anchor);

 private:
  Ref<Template> _floaterPrefab;
  Ref<Object> _container;
  std::vector<Ref<Object>> _pool;
};

// On a figure: lets texts pop out of its "CombatTextNode".
class CombatTextPlayer final : public Component {
 public:
  static constexpr const char* DisableDamageUIKey = "DisableDamageUI";  // a preference
  static void Describe(Type<CombatTextPlayer>& type) { type.Base<Component>(); }

  // In world space a text stays behind when the figure moves. A color that is not in the table shows nothing.
  void ShowCombatText(CombatTextManager& manager, const CombatText& text, const std::string& colorConfigName,
                      bool worldSpace = false);
  void ShowCombatText(CombatTextManager& manager, const CombatText& text, Color mainColor, Color subColor,
                      bool worldSpace = false);
  void MakeRoom();  // those that are showing get out of the way
  void Clear();     // they are gone at once

 private:
  std::vector<Ref<FloatingCombatTextController>> _showing;
};
