#include "tests/game/ui/Screen.h"

#include <regex>

#include "engine/drawing/Graphics.h"
#include "engine/objects/World.h"
#include "engine/physics/BoxCollider.h"
#include "engine/toolkit/ScrollView.h"
#include "engine/toolkit/Sprite.h"
#include "engine/toolkit/TextureWidget.h"
#include "engine/toolkit/UICamera.h"
#include "game/common/App.h"
#include "game/hub/SkyholmRoom.h"
#include "game/ui/kit/badges/BadgeBehaviour.h"
#include "game/ui/kit/floating/FloatersUIController.h"
#include "game/ui/kit/widgets/UI3DObject.h"

namespace {

using Lines = std::vector<std::string>;

constexpr float slack = 2;  // tolerance in units, for edges and overlaps
constexpr float smallestLetters = 18;

// --- names

bool IsCalled(const Object& object, std::string_view name) {
  return object.Name() == name || object.Name() == std::string(name) + "(Clone)";
}

bool Matches(const Object& object, std::string_view path) {
  const size_t slash = path.rfind('/');
  if (!IsCalled(object, path.substr(slash + 1))) return false;
  if (slash == path.npos) return true;
  for (Ref<Object> above = object.Parent(); above; above = above->Parent()) {
    if (Matches(*above, path.substr(0, slash))) return true;
  }
  return false;
}

// --- places, in units from the center of the screen

Bounds Placed(const Rect& rect, const Object& in) {
  Bounds bounds;
  for (const Vec3& corner : {Vec3(rect.x, rect.y, 0), Vec3(rect.x + rect.w, rect.y + rect.h, 0)})
    bounds.Grow(in.Carry(corner, Screen::Root()));
  return bounds;
}

Bounds PlaceOf(const Area& area) {
  return Placed(area.LocalRect(), area.Owner());
}

Bounds WholeScreen() {
  return Placed(UIRoot::VisiblePart(), Screen::Root());
}

// The area of the letters, without the empty space above and below them.
Bounds LettersOf(Label& label) {
  const float air = label.ShownFontSize() * 0.2f;
  Bounds bounds;
  for (const Rect& line : label.RectsOf(0, label.Text().size()))
    bounds.Grow(Placed({line.x, line.y + air, line.w, line.h - 2 * air}, label.Owner()));
  return bounds;
}

bool Passes(const Bounds& inner, const Bounds& outer, int axis) {
  return inner.low[axis] < outer.low[axis] - slack || inner.high[axis] > outer.high[axis] + slack;
}

bool Passes(const Bounds& inner, const Bounds& outer) {
  return Passes(inner, outer, 0) || Passes(inner, outer, 1);
}

bool Overlap(const Bounds& one, const Bounds& other) {
  const Vec3 shared = glm::min(one.high, other.high) - glm::max(one.low, other.low);
  return shared.x > slack && shared.y > slack;
}

// The nearest panel that clips the object.
Ref<Panel> WindowOf(const Object& object) {
  for (Ref<const Object> above = &object; above; above = above->Parent()) {
    if (const Ref<Panel> panel = above->Get<Panel>(); panel && panel->Clips()) return panel;
  }
  return nullptr;
}

// Texts and signs that follow something in the world may be anywhere.
bool Floats(const Object& object) {
  return object.GetInParents<FloatersUIController>() != nullptr;
}

// Whether it lies outside its panel or the screen, and cannot be scrolled into view.
bool IsOutOfReach(const Bounds& place, const Object& object) {
  if (Floats(object)) return false;
  const Ref<Panel> window = WindowOf(object);
  const Ref<ScrollView> view = object.GetInParents<ScrollView>();
  const bool scrolls[] = {view && view->CanMoveHorizontally(), view && view->CanMoveVertically()};
  const bool isNested = view && view->Owner().Parent()->GetInParents<ScrollView>();
  if (window && !view) return Overlap(place, PlaceOf(*window)) && Passes(place, PlaceOf(*window));
  for (const int axis : {0, 1}) {
    if (scrolls[axis]) continue;
    if (window && Passes(place, PlaceOf(*window), axis)) return true;
    if (!isNested && Passes(place, WholeScreen(), axis)) return true;
  }
  return false;
}

template <class T>
std::vector<Ref<T>> Visible() {
  std::vector<Ref<T>> all = Screen::Root().GetAllInTree<T>();
  std::erase_if(all, [](const Ref<T>& widget) { return !widget->On() || widget->FinalAlpha() < 0.05f; });
  return all;
}

std::vector<Ref<Label>> VisibleTexts() {
  std::vector<Ref<Label>> all = Visible<Label>();
  std::erase_if(all, [](const Ref<Label>& label) { return label->Text().empty(); });
  return all;
}

// --- texts

std::string Letters(const std::string& text) {
  std::string letters = TextBlock::StripMarkup(text);
  std::erase_if(letters, [](char c) { return c == ' ' || c == '\n'; });
  return letters;
}

bool SpillsOverItsGround(const Bounds& letters, const Label& label) {
  for (Ref<Object> above = label.Owner().Parent(); above && !above->Get<Panel>(); above = above->Parent()) {
    if (above->Get<BadgeBehaviour>()) return false;  // its background grows with the number
    const Ref<Sprite> sprite = above->Get<Sprite>();
    if (!sprite || !sprite->On() || sprite->SpriteName().empty()) continue;
    const Bounds ground = PlaceOf(*sprite);
    const Vec2 middle = letters.Center();
    return !Passes(Bounds::Around(Vec3(middle, 0), Vec3(0)), ground) && Passes(letters, ground);
  }
  return false;
}

const char* FlawOf(Label& label) {
  static const std::regex missing(R"(\[[\w.]*_[\w.]*\])"), id(R"(\btf_\w|^[a-z][a-zA-Z0-9]*(_\w+)+$)"),
      unfilled(R"(\{\w+\})");
  const std::string text = TextBlock::StripMarkup(label.Text());
  const Bounds letters = LettersOf(label);
  if (std::regex_search(text, missing)) return "a text is missing";
  if (std::regex_search(text, id)) return "an id in place of a text";
  if (std::regex_search(text, unfilled)) return "a placeholder is not filled";
  if (Letters(label.WrappedText()) != Letters(label.Text())) return "the text is cut off";
  if (label.ShownFontSize() < std::min<float>(smallestLetters, label.FontSize()))
    return "the text has shrunk below 18";
  if (letters.Empty()) return nullptr;
  if (IsOutOfReach(letters, label.Owner())) return "the text runs over the edge";
  if (SpillsOverItsGround(letters, label)) return "the text spills over its ground";
  return nullptr;
}

std::string Told(const Label& label) {
  return label.Owner().Path() + " \"" + label.Text() + "\"";
}

void CheckTexts(Lines& flaws) {
  const std::vector<Ref<Label>> labels = VisibleTexts();
  std::vector<Bounds> places;
  for (const Ref<Label>& label : labels) {
    if (const char* flaw = FlawOf(*label)) flaws.push_back(flaw + (": " + Told(*label)));
    places.push_back(LettersOf(*label));
    if (Floats(label->Owner())) continue;
    for (size_t i = 0; i + 1 < places.size(); ++i) {
      // A text that fades out may still overlap the one that replaces it.
      const bool takesTurns = labels[i]->FinalAlpha() + label->FinalAlpha() < 1.05f;
      const bool isOther = !takesTurns && labels[i]->DrawingPanel() == label->DrawingPanel() &&
                           labels[i]->Text() != label->Text();
      if (isOther && Overlap(places[i], places.back()))
        flaws.push_back("two texts lie on each other: " + Told(*labels[i]) + " and " + Told(*label));
    }
  }
}

// --- pictures and buttons

void CheckPictures(Lines& flaws) {
  for (const Ref<Sprite>& sprite : Visible<Sprite>()) {
    const Ref<Atlas> atlas = sprite->UsedAtlas();
    if (sprite->SpriteName().empty() || (atlas && atlas->Has(sprite->SpriteName()))) continue;
    flaws.push_back("a sprite is missing: " + sprite->Owner().Path() + " \"" + sprite->SpriteName() + "\"");
  }
  for (const Ref<TextureWidget>& picture : Visible<TextureWidget>()) {
    if (!Overlap(PlaceOf(*picture), WholeScreen())) continue;  // it is loaded once it can be seen
    const auto standsOnIt = [&](const Ref<UI3DObject>& figure) { return figure->renderTarget == picture; };
    if (picture->MainTexture() || std::ranges::any_of(World::FindAll<UI3DObject>(), standsOnIt)) continue;
    if (!Overlap(PlaceOf(*picture), WholeScreen())) continue;  // it is loaded once it can be seen
    flaws.push_back("a texture is missing: " + picture->Owner().Path());
  }
}

void CheckButtons(Lines& flaws) {
  for (const Ref<Widget>& widget : Visible<Widget>()) {
    const Object& object = widget->Owner();
    const bool isShade = !Passes(WholeScreen(), PlaceOf(*widget));
    if (object.Get<Button>() && !isShade && IsOutOfReach(PlaceOf(*widget), object))
      flaws.push_back("a button runs over the edge: " + object.Path());
  }
}

}  // namespace

std::vector<Ref<Object>> Screen::Named(std::string_view name) {
  std::vector<Ref<Object>> found;
  for (Object* root : Scene::AllRoots()) {
    root->VisitTree([&](Object& object) {
      if (object.Active() && Matches(object, name)) found.emplace_back(&object);
      return object.Active();
    });
  }
  return found;
}

Vec2 Screen::PixelOf(const Object& object) {
  const Ref<Camera> camera = object.IsBelow(Root()) ? Root().GetInTree<Camera>() : Camera::Main();
  const Ref<BoxCollider> collider = object.GetInTree<BoxCollider>();
  const Ref<Widget> widget = object.Get<Widget>();
  if (collider) return camera->WorldToScreen(collider->Owner().ToWorld(collider->center));
  return camera->WorldToScreen(object.ToWorld(widget ? widget->LocalCenter() : Vec3(0)));
}

// A tap on the plate with a room's name also enters the room.
static bool IsPlateOf(const Object& object, const Object& met) {
  const Ref<SkyholmRoom> room = object.Get<SkyholmRoom>();
  const auto namesIt = [&](const Ref<Label>& label) { return label->Text() == T(room->roomLabelLocKey); };
  return room && met.Parent() && std::ranges::any_of(met.Parent()->GetAllInTree<Label>(), namesIt);
}

std::string Screen::Obstacle(const Object& object) {
  const Vec2 pixel = PixelOf(object);
  const Rect screen{0, 0, static_cast<float>(Graphics::Width()), static_cast<float>(Graphics::Height())};
  if (!screen.Contains(pixel)) return "it lies off the screen";
  const Ref<BoxCollider> own = object.GetInTree<BoxCollider>();
  const Ref<BoxCollider> taker = own ? own : object.GetInParents<BoxCollider>();
  if (!taker || !taker->On()) return "it takes no touches";
  const Ref<Object> met = UICamera::MeetAny(pixel).object;
  if (!met) return "it cannot be seen";
  return met == &taker->Owner() || IsPlateOf(object, *met) ? "" : "the finger meets " + met->Path();
}

std::vector<std::string> Screen::Texts() {
  Lines texts;
  for (const Ref<Label>& label : VisibleTexts()) texts.push_back(TextBlock::StripMarkup(label->Text()));
  return texts;
}

std::vector<std::string> Screen::Flaws() {
  Lines flaws;
  CheckTexts(flaws);
  CheckPictures(flaws);
  CheckButtons(flaws);
  return flaws;
}
