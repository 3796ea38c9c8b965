#include "game/ui/kit/styles/WidgetStyles.h"

#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/ProgressBar.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/TextInput.h"
#include "game/cellar/LoggingManager.h"
#include "game/ui/framework/LocalizedText.h"
#include "game/ui/kit/widgets/UIButton.h"

static const Json::Registered<WidgetStyle> registeredWidget;
static const Json::Registered<SpriteStyle> registeredSprite;
static const Json::Registered<ButtonStyle> registeredButton;
static const Json::Registered<LabelStyle> registeredLabel;
static const Json::Registered<InputStyle> registeredInput;
static const Json::Registered<ProgressBarStyle> registeredProgressBar;

namespace {

// The template's widget for a style. If there is none, logs an error.
template <class T>
Ref<T> SourceOf(const UIStyle& style, const std::string& kind) {
  const Ref<T> source = style.Owner().Get<T>();
  if (source) return source;
  LoggingManager::LogError("Trying to apply a " + kind + " Style without a UI" + kind +
                           " attached to the Source");
  return nullptr;
}

template <class T>
T& GetOrAdd(Object& object) {
  const Ref<T> known = object.Get<T>();
  return known ? *known : object.Add<T>();
}

void CopySprite(const Object& source, Object& target) {
  const Ref<Sprite> from = source.Get<Sprite>();
  if (!from) return;
  Sprite& to = GetOrAdd<Sprite>(target);
  to.SetStyle(from->Style());
  to.SetAtlas(from->UsedAtlas());
  to.SetSpriteName(from->SpriteName());
}

void CopySpriteColor(const Object& source, Object& target) {
  const Ref<Sprite> from = source.Get<Sprite>(), to = target.Get<Sprite>();
  if (from && to) to->SetTint(from->Tint());
}

// A new collider always gets the size.
void CopyCollider(const Object& source, Object& target, bool withSize) {
  const Ref<BoxCollider> from = source.Get<BoxCollider>();
  if (!from || (target.Get<BoxCollider>() && !withSize)) return;
  BoxCollider& to = GetOrAdd<BoxCollider>(target);
  to.size = from->size;
  to.center = from->center;
  if (const Ref<Widget> widget = target.Get<Widget>(); widget && to.size == Vec3(0))
    widget->SetFitsCollider(true);
}

// The copy that was just made of a child of the template.
Ref<Object> CopyOf(const Ref<Object>& sourceChild, const UIStyle::StyleChildren& created) {
  const auto found = std::ranges::find(created, sourceChild, &UIStyle::StyleChild::SourceChild);
  return found == created.end() ? nullptr : found->TargetChild;
}

template <class T>
void PointAtCopy(Ref<T>& reference, const Ref<T>& inSource, const UIStyle::StyleChildren& created) {
  if (const Ref<Object> copy = inSource ? CopyOf(&inSource->Owner(), created) : nullptr)
    reference = copy->Get<T>();
}

}  // namespace

void WidgetStyle::Describe(Type<WidgetStyle>& type) {
  type.Base<UIToolkitStyle>();
  type.Field("width", &WidgetStyle::width);
  type.Field("height", &WidgetStyle::height);
  type.Field("autoAdjustCollider", &WidgetStyle::autoAdjustCollider);
  type.Field("depth", &WidgetStyle::depth);
  type.Field("pivot", &WidgetStyle::pivot);
}

void WidgetStyle::ApplyStyle(Object& styler, StyleChildren& createdChildList) const {
  const Ref<Widget> from = SourceOf<Widget>(*this, "Widget");
  if (!from) return;
  Widget& to = GetOrAdd<Widget>(styler);
  if (width) to.SetWidth(from->Width());
  if (height) to.SetHeight(from->Height());
  if (autoAdjustCollider) to.SetFitsCollider(from->FitsCollider());
  if (depth) to.SetDepth(from->Depth());
  if (pivot) to.SetPivot(from->Pivot());
  UIToolkitStyle::ApplyStyle(styler, createdChildList);
}

void SpriteStyle::Describe(Type<SpriteStyle>& type) {
  type.Base<WidgetStyle>();
  type.Field("color", &SpriteStyle::color);
  type.Field("sprite", &SpriteStyle::sprite);
  type.Field("type", &SpriteStyle::type);
}

void SpriteStyle::ApplyStyle(Object& styler, StyleChildren& createdChildList) const {
  const Ref<Sprite> from = SourceOf<Sprite>(*this, "Sprite");
  if (!from) return;
  Sprite& to = GetOrAdd<Sprite>(styler);
  if (color) to.SetTint(from->Tint());
  if (sprite) {
    to.SetAtlas(from->UsedAtlas());
    to.SetSpriteName(from->SpriteName());
  }
  if (type) to.SetStyle(from->Style());
  WidgetStyle::ApplyStyle(styler, createdChildList);
}

void ButtonStyle::Describe(Type<ButtonStyle>& type) {
  type.Base<SpriteStyle>();
  type.Field("sprites", &ButtonStyle::sprites);
  type.Field("boxcollider", &ButtonStyle::boxcollider);
  type.Field("boxcolliderSize", &ButtonStyle::boxcolliderSize);
  type.Field("sound", &ButtonStyle::sound);
}

void ButtonStyle::ApplyStyle(Object& styler, StyleChildren& createdChildList) const {
  const Ref<UIButton> from = SourceOf<UIButton>(*this, "Button");
  if (!from) return;
  if (sprites) CopySprite(Owner(), styler);
  if (boxcollider) CopyCollider(Owner(), styler, boxcolliderSize);  // a new button without one would be off
  UIButton& to = GetOrAdd<UIButton>(styler);
  if (to.TweenTarget() != &styler) to.SetTweenTarget(&styler);
  if (sprites) {
    to.hoverSprite = from->hoverSprite;
    to.pressedSprite = from->pressedSprite;
    to.disabledSprite = from->disabledSprite;
    to.hoverSprite2D = from->hoverSprite2D;
    to.pressedSprite2D = from->pressedSprite2D;
    to.SetNormalSprite(from->NormalSprite());
    to.SetNormalSprite2D(from->NormalSprite2D());
  }
  if (color) {
    to.hover = from->hover;
    to.pressed = from->pressed;
    to.disabledColor = from->disabledColor;
    if (Owner().Get<Sprite>() && styler.Get<Sprite>()) to.SetNormalColor(from->NormalColor());
  }
  if (const Ref<UIButtonSound> click = sound ? Owner().Get<UIButtonSound>() : nullptr) {
    GetOrAdd<UIButtonSound>(styler).ClickSound = click->ClickSound;
  }
  SpriteStyle::ApplyStyle(styler, createdChildList);
}

void LabelStyle::Describe(Type<LabelStyle>& type) {
  type.Base<WidgetStyle>();
  type.Field("font", &LabelStyle::font);
  type.Field("fontSize", &LabelStyle::fontSize);
  type.Field("alignment", &LabelStyle::alignment);
  type.Field("overFlow", &LabelStyle::overFlow);
  type.Field("color", &LabelStyle::color);
  type.Field("gradient", &LabelStyle::gradient);
  type.Field("effect", &LabelStyle::effect);
  type.Field("defaultText", &LabelStyle::defaultText);
  type.Field("keepCrisp", &LabelStyle::keepCrisp);
  type.Field("localize", &LabelStyle::localize);
}

void LabelStyle::ApplyStyle(Object& styler, StyleChildren& createdChildList) const {
  const Ref<Label> from = SourceOf<Label>(*this, "Label");
  if (!from) return;
  Label& to = GetOrAdd<Label>(styler);
  if (font) to.SetFont(from->UsedFont());
  if (fontSize) to.SetFontSize(from->FontSize());
  if (alignment) to.SetAlignment(from->Alignment());
  if (overFlow) to.SetOverflow(from->Overflow());
  if (color) to.SetTint(from->Tint());
  if (color || effect) to.SetEffectColor(from->EffectColor());
  if (gradient) {
    to.SetGradient(from->HasGradient());
    to.SetGradientColors(from->GradientTop(), from->GradientBottom());
  }
  if (effect) {
    to.SetEffect(from->Effect());
    to.SetEffectDistance(from->EffectDistance());
  }
  if (defaultText && to.Text().empty()) to.SetText("Default");
  if (keepCrisp) to.SetKeepsCrisp(from->KeepsCrisp());
  if (localize && Owner().Get<LocalizedText>()) GetOrAdd<LocalizedText>(styler);
  WidgetStyle::ApplyStyle(styler, createdChildList);
}

void InputStyle::Describe(Type<InputStyle>& type) {
  type.Base<WidgetStyle>();
  type.Field("sprite", &InputStyle::sprite);
  type.Field("color", &InputStyle::color);
  type.Field("boxcollider", &InputStyle::boxcollider);
  type.Field("boxcolliderSize", &InputStyle::boxcolliderSize);
}

void InputStyle::ApplyStyle(Object& styler, StyleChildren& createdChildList) const {
  const Ref<TextInput> from = SourceOf<TextInput>(*this, "Input");
  if (!from) return;
  TextInput& to = GetOrAdd<TextInput>(styler);
  if (sprite) CopySprite(Owner(), styler);
  if (color) {
    to.activeTextColor = from->activeTextColor;
    to.caretColor = from->caretColor;
    to.selectionColor = from->selectionColor;
    CopySpriteColor(Owner(), styler);
  }
  if (boxcollider) CopyCollider(Owner(), styler, boxcolliderSize);
  WidgetStyle::ApplyStyle(styler, createdChildList);
  PointAtCopy(to.label, from->label, createdChildList);
}

void ProgressBarStyle::Describe(Type<ProgressBarStyle>& type) {
  type.Base<UIToolkitStyle>();
  type.Field("sprite", &ProgressBarStyle::sprite);
  type.Field("boxcollider", &ProgressBarStyle::boxcollider);
  type.Field("boxcolliderSize", &ProgressBarStyle::boxcolliderSize);
}

void ProgressBarStyle::ApplyStyle(Object& styler, StyleChildren& createdChildList) const {
  const Ref<ProgressBar> from = SourceOf<ProgressBar>(*this, "ProgressBar");
  if (!from) return;
  ProgressBar& to = GetOrAdd<ProgressBar>(styler);
  styler.SetRotation(Owner().Rotation());
  if (sprite) {
    CopySprite(Owner(), styler);
    CopySpriteColor(Owner(), styler);
  }
  if (boxcollider) CopyCollider(Owner(), styler, boxcolliderSize);
  UIToolkitStyle::ApplyStyle(styler, createdChildList);
  PointAtCopy(to.foreground, from->foreground, createdChildList);
  PointAtCopy(to.background, from->background, createdChildList);
  if (const Ref<Object> thumb = CopyOf(from->thumb, createdChildList)) to.thumb = thumb;
  to.SetDirection(from->Direction());  // last, since it draws the bar with its new parts
}
