#include "engine/toolkit/Label.h"
#include "game/ui/kit/styles/UIStyle.h"
#include "game/ui/kit/styles/UIStyleguide.h"

// Shows the styles on their page of the gallery.
namespace {

// Gives the labels below it the roles of the style guide, one after the other.
class RolesSample final : public Component {
 public:
  static void Describe(Type<RolesSample>& type) { type.Base<Component>(); }

  void OnCreated() override {
    size_t role = UIStyleguide::SilverButtonText;
    for (const Ref<Label>& label : Owner().GetAllInTree<Label>()) {
      label->SetFontSize(UIStyleguide::FontStyleSizes.at(role));
      label->SetTint(UIStyleguide::FontStyleColors.at(role));
      label->SetStyle(UIStyleguide::FontStyleStyles.at(role));
      label->SetEffect(UIStyleguide::FontStyleHasDrop.at(role) ? TextEffect::Shadow : TextEffect::None);
      label->SetEffectColor(UIStyleguide::FontStyleDropColor.at(role));
      ++role;
    }
  }
};

// Gives the widget beside it the look of another.
class StyleSample final : public Component {
 public:
  static void Describe(Type<StyleSample>& type) {
    type.Base<Component>();
    type.Field("like", &StyleSample::like);
  }

  void OnFirstFrame() override { Owner().Get<UIStyle>()->UpdateStyle(*like); }

 private:
  Ref<Object> like;
};

const Json::Registered<RolesSample> registeredRoles;
const Json::Registered<StyleSample> registeredStyle;

}  // namespace
