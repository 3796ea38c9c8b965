#pragma once

#include "engine/objects/Handlers.h"
#include "engine/toolkit/Widget.h"

JSON_ENUM(ChildOrder, None, Alphabetic, Custom);
JSON_ENUM(GridArrangement, Horizontal, Vertical);

// The common part of grids and tables: they lay out their children in order, at once or before the next
// picture. A hidden child takes up no place.
class Arrangement : public Component {
 public:
  static void Describe(Type<Arrangement>& type);

  PivotPoint pivot = PivotPoint::TopLeft;  // the point of the whole that is at the object's place
  ChildOrder order = ChildOrder::None;
  bool hideInactive = true;
  std::function<bool(const Object& a, const Object& b)> before;  // for a custom order
  Handlers onReposition;

  virtual void Reposition() = 0;
  void RepositionLater() { _later = true; }          // after this frame's updates
  std::vector<Ref<Object>> OrderedChildren() const;  // those that take a place

  void OnFirstFrame() override;
  void OnLateFrame() override;

 private:
  bool _later = false;
};

// Cells of equal size, line by line. If the pivot is the top left, the first child is at the object's place.
class Grid : public Arrangement {
 public:
  static void Describe(Type<Grid>& type);

  GridArrangement arrangement = GridArrangement::Horizontal;
  float cellWidth = 200, cellHeight = 200;
  int32_t maxPerLine = 0;  // 0 for one line
  bool animated = false;   // children glide to their places

  void Reposition() override;
};

// Stacks children by their sizes, in columns as wide as their widest.
class Table : public Arrangement {
 public:
  static void Describe(Type<Table>& type);

  int32_t columns = 1;     // 0 for one row
  Vec2 padding = Vec2(0);  // around each child
  bool upward = false;
  // Where to put a child in a cell that is larger than the child.
  PivotPoint cellAlignment = PivotPoint::TopLeft;
  bool fitWidget = false;  // the widget beside the table covers all its cells, for frames to anchor to

  void Reposition() override;
};
