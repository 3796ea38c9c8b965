#include "engine/toolkit/Grid.h"

#include <numeric>

#include "engine/toolkit/Spring.h"

static const Json::Registered<Grid> grid;
static const Json::Registered<Table> table;

namespace {

Vec2 PartOf(PivotPoint pivot) {
  const int32_t point = static_cast<int32_t>(pivot);
  return {static_cast<float>(point % 3) * 0.5f, static_cast<float>(point / 3) * 0.5f};  // y from the top
}

}  // namespace

void Arrangement::Describe(Type<Arrangement>& type) {
  type.Base<Component>();
  type.Field("pivot", &Arrangement::pivot);
  type.Field("order", &Arrangement::order);
  type.Field("hideInactive", &Arrangement::hideInactive);
  type.Field("onReposition", &Arrangement::onReposition);
  type.Operation("Reposition", &Arrangement::Reposition);
  type.Operation("RepositionLater", &Arrangement::RepositionLater);
}

std::vector<Ref<Object>> Arrangement::OrderedChildren() const {
  std::vector<Ref<Object>> children;
  for (const std::unique_ptr<Object>& child : Owner().Children()) {
    if (!hideInactive || child->ActiveSelf()) children.push_back(child.get());
  }
  // Merging is safe even if the custom order contradicts itself.
  if (order == ChildOrder::Alphabetic) {
    std::ranges::stable_sort(children, {}, [](const Ref<Object>& child) { return child->Name(); });
  } else if (order == ChildOrder::Custom && before) {
    std::ranges::stable_sort(children,
                             [&](const Ref<Object>& a, const Ref<Object>& b) { return before(*a, *b); });
  }
  return children;
}

void Arrangement::OnFirstFrame() {
  Reposition();
}

void Arrangement::OnLateFrame() {
  if (std::exchange(_later, false)) Reposition();
}

void Grid::Describe(Type<Grid>& type) {
  type.Base<Arrangement>();
  type.Field("arrangement", &Grid::arrangement);
  type.Field("cellWidth", &Grid::cellWidth);
  type.Field("cellHeight", &Grid::cellHeight);
  type.Field("maxPerLine", &Grid::maxPerLine);
  type.Field("animated", &Grid::animated);
}

void Grid::Reposition() {
  const std::vector<Ref<Object>> children = OrderedChildren();
  const auto count = static_cast<int32_t>(children.size());
  const int32_t perLine = std::max(1, maxPerLine > 0 ? std::min(maxPerLine, count) : count);
  const int32_t lines = std::max(1, (count + perLine - 1) / perLine);
  const bool across = arrangement == GridArrangement::Horizontal;
  const Vec2 last(across ? perLine - 1 : lines - 1, across ? lines - 1 : perLine - 1);
  const Vec2 shift = PartOf(pivot) * last;
  for (int32_t i = 0; i < count; ++i) {
    const Vec2 cell = (across ? Vec2(i % perLine, i / perLine) : Vec2(i / perLine, i % perLine)) - shift;
    Object& child = *children[i];
    const Vec3 place(cell.x * cellWidth, -cell.y * cellHeight, child.LocalPosition().z);
    if (animated && child.Active() && child.Get<Spring>()) {
      Spring::Begin(child, place, 15);
    } else {
      child.SetLocalPosition(place);
      if (animated) Spring::Begin(child, place, 15);
    }
  }
  onReposition.Run();
}

void Table::Describe(Type<Table>& type) {
  type.Base<Arrangement>();
  type.Field("columns", &Table::columns);
  type.Field("padding", &Table::padding);
  type.Field("upward", &Table::upward);
  type.Field("cellAlignment", &Table::cellAlignment);
  type.Field("fitWidget", &Table::fitWidget);
}

void Table::Reposition() {
  struct Cell {
    Ref<Object> child;
    Bounds bounds;
    size_t column, row;
  };
  const std::vector<Ref<Object>> children = OrderedChildren();
  const size_t perRow = columns > 0 ? static_cast<size_t>(columns) : std::max<size_t>(1, children.size());
  std::vector<Cell> cells;
  std::vector<float> widths(std::min(perRow, std::max<size_t>(1, children.size()))), heights;
  for (const Ref<Object>& child : children) {
    Area::UpdateAnchorsBelow(*child);  // sizes may depend on texts that were set just now
    Cell cell{child, Widget::BoundsOf(*child, Owner()), cells.size() % perRow, cells.size() / perRow};
    if (cell.bounds.Empty()) cell.bounds.Grow(child->LocalPosition());
    heights.resize(cell.row + 1);
    widths[cell.column] = std::max(widths[cell.column], cell.bounds.Size().x + padding.x * 2);
    heights[cell.row] = std::max(heights[cell.row], cell.bounds.Size().y + padding.y * 2);
    cells.push_back(std::move(cell));
  }
  const Vec2 whole(std::accumulate(widths.begin(), widths.end(), 0.0f),
                   std::accumulate(heights.begin(), heights.end(), 0.0f));
  const Vec2 part = PartOf(pivot), align = PartOf(cellAlignment);
  for (const Cell& cell : cells) {
    const float left =
        std::accumulate(widths.begin(), widths.begin() + static_cast<ptrdiff_t>(cell.column), 0.0f);
    const float above =
        std::accumulate(heights.begin(), heights.begin() + static_cast<ptrdiff_t>(cell.row), 0.0f);
    const float top = upward ? whole.y - above - heights[cell.row] : above;
    const Vec3 size = cell.bounds.Size();
    const Vec2 room(widths[cell.column] - size.x - padding.x * 2, heights[cell.row] - size.y - padding.y * 2);
    const float x = left + padding.x + room.x * align.x - whole.x * part.x;
    const float y = -(top + padding.y + room.y * align.y) + whole.y * part.y;
    const Vec3 place = cell.child->LocalPosition();
    cell.child->SetLocalPosition(
        {place.x + x - cell.bounds.low.x, place.y + y - cell.bounds.high.y, place.z});
  }
  if (const Ref<Widget> widget = fitWidget ? Owner().Get<Widget>() : nullptr) {
    widget->SetRawPivot(pivot);
    widget->SetSize(RoundToInt(whole.x), RoundToInt(whole.y));
  }
  onReposition.Run();
}
