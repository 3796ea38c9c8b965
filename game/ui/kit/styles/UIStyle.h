#pragma once

#include "engine/objects/Object.h"

// Names the style of the widget beside it. A style is a template with a component of the same kind, whose
// flags say which settings of the template are copied.
class UIStyle : public Component {
 public:
  struct StyleChild {
    Ref<Object> TargetChild, SourceChild;
  };
  using StyleChildren = std::vector<StyleChild>;  // made while one style is applied
  static void Describe(Type<UIStyle>& type);

  std::string Style;
  bool IsTemplate = false;
  bool CopyChild = false;  // of a template: its children are part of the style

  void UpdateStyle(const Object& styleTemplate);
  void CheckAndApplyStyle(const UIStyle& source);
  std::string GetDirectory() const { return Class().Name(); }  // of the templates of this kind

  // For templates: gives the template's look to another object.
  virtual void ApplyStyle(Object& /*styler*/, StyleChildren& /*createdChildList*/) const {}
  virtual void NewlyCreatedChildUpdate(const Object& /*childSource*/, Object& /*childTarget*/) const {}

  static Object& CreateCopyChild(Object& target, Object& sourceChild, StyleChildren& createdChildList);
};

// The base for the styles of the toolkit's widgets. It also applies the styles of the template's children.
class UIToolkitStyle : public UIStyle {
 public:
  static void Describe(Type<UIToolkitStyle>& type) { type.Base<UIStyle>(); }

  void ApplyStyle(Object& styler, StyleChildren& createdChildList) const override;
  void NewlyCreatedChildUpdate(const Object& childSource, Object& childTarget) const override;

 private:
  template <class Kind>
  void StyleChildOfKind(Object& sourceChild, Object& styler, StyleChildren& createdChildList) const;
};
