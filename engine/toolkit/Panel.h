#pragma once

#include "engine/toolkit/Widget.h"

struct ClipArea;

JSON_ENUM(Clipping, None, Soft, Bounds);

// Draws the widgets below it, down to the next panel, in as few draw calls as their order allows. Panels are
// stacked by depth, wherever they are in the tree. Widgets that do not change cost nothing.
class Panel final : public Area {
 public:
  static void Describe(Type<Panel>& type);

  int32_t Depth() const { return _depth; }
  void SetDepth(int32_t depth);
  float Alpha() const override { return _alpha; }
  void SetAlpha(float alpha) override { _alpha = Clamp01(alpha); }

  // Soft hides everything outside the region. Bounds only tells scroll views where the region ends. Without
  // clipping, the region is the visible part of the screen.
  Clipping Clip() const { return _clip; }
  void SetClip(Clipping clip);
  bool Clips() const { return _clip == Clipping::Soft; }
  Rect LocalRect() const override;
  float Width() const { return LocalRect().w; }
  float Height() const { return LocalRect().h; }
  void SetRegion(Vec2 center, Vec2 size);
  Vec2 RegionSize() const { return _size; }
  // Moves the region relative to the object. A scroll view moves the object one way and the region back.
  Vec2 ClipOffset() const { return _offset; }
  void SetClipOffset(Vec2 offset);
  Vec2 ClipSoftness() const { return _softness; }
  // Whether a point of the world is inside this panel's clipping and that of all panels above.
  bool Shows(Vec3 world) const;

  // Collects its widgets anew before the next picture.
  void Refresh() { _collect = true; }
  static void RefreshAll();
  // The scale for which letters are drawn below an object with this scale. It changes in steps, so that text
  // that grows or shrinks is drawn anew only now and then.
  static float TextScale(float scale);

  static const std::vector<Panel*>& All();  // that are on, the lowest first
  int32_t Rank() const { return _rank; }    // among them
  const std::vector<Widget*>& Widgets() const { return _widgets; }
  int32_t QueueBehind() const { return QueueAfter(0); }  // behind all its widgets
  int32_t BatchCount() const { return static_cast<int32_t>(_batches.size()); }
  // How often draw calls were filled, by all panels together.
  static int64_t BatchesFilled();

  // Updates the draw calls of everything that has changed. The engine calls this once a frame.
  static void LayoutAll();

  Panel();
  ~Panel() override;
  void OnSwitchedOn() override;
  void OnSwitchedOff() override;

 protected:
  void Fit(const Rect& inParent) override;

 private:
  friend class Widget;

  struct Batch {
    std::unique_ptr<WidgetBatch> drawn;
    std::vector<Widget*> widgets;
    bool changed = true;
  };
  struct Group;

  static void Adopt(Widget& widget);  // finds its panel before the next picture
  static void AdoptNewcomers();
  void Layout(int32_t& queue);
  void Collect();
  void CollectBelow(Object& object, float alpha);
  void PlaceWidgets();
  void Place(Widget& widget);
  void Settle();
  void FillChanged();
  void CheckInside();
  bool InOrder(const Widget& widget) const;
  std::vector<Group> GroupWidgets();
  void Rebatch();
  int32_t QueueAfter(int32_t batches) const;
  void FillBatch(Batch& batch);
  void SetClips();
  void Forget(Widget& widget);
  void LetGo();

  int32_t _depth = 0;
  float _alpha = 1;
  Clipping _clip = Clipping::None;
  Vec2 _center = Vec2(0), _size = Vec2(0), _offset = Vec2(0), _softness = Vec2(0);

  std::vector<Widget*> _widgets;  // from the back to the front
  std::vector<Widget*> _changed;
  std::vector<Ref<Widget>> _moving;  // relative to the panel
  std::vector<Batch> _batches;
  std::vector<ClipArea> _clips;
  bool _collect = true, _rebatch = false;
  bool _moved = false;  // as a whole, in the last frame
  uint32_t _treeChanges = 0, _moves = 0, _movesBelow = 0;
  int32_t _rank = 0;
  int32_t _firstQueue = 0;
  float _textScale = 1;    // for which its texts were drawn
  bool _onScreen = false;  // below a UIRoot: nothing in the world hides it
};
