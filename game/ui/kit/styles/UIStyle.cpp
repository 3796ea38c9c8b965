#include "game/ui/kit/styles/UIStyle.h"

#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/TextInput.h"
#include "game/cellar/LoggingManager.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<UIStyle> registered;
static const Json::Registered<UIToolkitStyle> registeredForToolkit;

void UIStyle::Describe(Type<UIStyle>& type) {
  type.Base<Component>();
  type.Field("Style", &UIStyle::Style);
  type.Field("IsTemplate", &UIStyle::IsTemplate);
  type.Field("CopyChild", &UIStyle::CopyChild);
}

void UIStyle::UpdateStyle(const Object& styleTemplate) {
  const Ref<UIStyle> source = styleTemplate.Get<UIStyle>();
  if (!Style.empty() && source) CheckAndApplyStyle(*source);
}

void UIStyle::CheckAndApplyStyle(const UIStyle& source) {
  if (typeid(source) != typeid(*this)) {
    return LoggingManager::LogWarning("Style on '" + Owner().Name() + "' does not exists: " + Style);
  }
  StyleChildren createdChildList;
  source.ApplyStyle(Owner(), createdChildList);
}

Object& UIStyle::CreateCopyChild(Object& target, Object& sourceChild, StyleChildren& createdChildList) {
  const Ref<Object> child = Object::Create(sourceChild.Name(), &target);
  child->SetLayer(target.Layer());
  child->SetLocalPlace(sourceChild.LocalPosition(), sourceChild.LocalRotation(), sourceChild.LocalScale());
  createdChildList.push_back({child, &sourceChild});
  return *child;
}

void UIToolkitStyle::ApplyStyle(Object& styler, StyleChildren& createdChildList) const {
  if (!CopyChild) return;
  for (const std::unique_ptr<Object>& child : Owner().Children()) {
    StyleChildOfKind<Sprite>(*child, styler, createdChildList);
    StyleChildOfKind<Label>(*child, styler, createdChildList);
    StyleChildOfKind<UIButton>(*child, styler, createdChildList);
    StyleChildOfKind<Widget>(*child, styler, createdChildList);
    StyleChildOfKind<ProgressBar>(*child, styler, createdChildList);
    StyleChildOfKind<TextInput>(*child, styler, createdChildList);
  }
}

template <class Kind>
void UIToolkitStyle::StyleChildOfKind(Object& sourceChild, Object& styler,
                                      StyleChildren& createdChildList) const {
  const Ref<UIStyle> style = sourceChild.Get<UIStyle>();
  if (!style || !sourceChild.Get<Kind>()) return;
  if (const Ref<Object> known = styler.FindChild(sourceChild.Name()))
    return style->ApplyStyle(*known, createdChildList);
  Object& made = CreateCopyChild(styler, sourceChild, createdChildList);
  made.Add<Kind>();
  style->ApplyStyle(made, createdChildList);
  NewlyCreatedChildUpdate(sourceChild, made);
}

void UIToolkitStyle::NewlyCreatedChildUpdate(const Object& childSource, Object& childTarget) const {
  childTarget.SetLocalPosition(childSource.LocalPosition());
  const Ref<Widget> from = childSource.Get<Widget>(), to = childTarget.Get<Widget>();
  if (!from || !to) return;
  to->SetSize(from->Width(), from->Height());
  to->SetDepth(from->Depth());
  to->SetRawPivot(from->Pivot());
  to->SetFitsCollider(from->FitsCollider());
}
