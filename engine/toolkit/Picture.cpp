#include "engine/toolkit/Picture.h"

#include <numbers>

namespace {

// A corner of a picture while it is cut.
struct Corner {
  Vec2 place, uv;
};

// The part of a shape that is on one side of a line through a point.
std::vector<Corner> Cut(const std::vector<Corner>& shape, Vec2 point, Vec2 along) {
  const auto side = [&](const Corner& corner) {
    const Vec2 to = corner.place - point;
    return along.x * to.y - along.y * to.x;
  };
  std::vector<Corner> left;
  for (size_t i = 0; i < shape.size(); ++i) {
    const Corner& here = shape[i];
    const Corner& next = shape[(i + 1) % shape.size()];
    const float a = side(here), b = side(next);
    if (a >= 0) left.push_back(here);
    if ((a >= 0) == (b >= 0)) continue;
    const float t = a / (a - b);
    left.push_back({here.place + (next.place - here.place) * t, here.uv + (next.uv - here.uv) * t});
  }
  return left;
}

void AddShape(Geometry& geometry, const std::vector<Corner>& shape, Color32 color) {
  for (size_t i = 1; i + 1 < shape.size(); i += 2) {
    const size_t last = std::min(i + 2, shape.size() - 1);
    for (const size_t corner : {size_t{0}, i, i + 1, last}) {
      geometry.Add(Vec3(shape[corner].place, 0), shape[corner].uv, color);
    }
  }
}

}  // namespace

void Picture::Describe(Type<Picture>& type) {
  type.Base<Widget>();
  type.Field("type", &Picture::_type);
  type.Field("fillDirection", &Picture::_direction);
  type.Field("fillAmount", &Picture::_fillAmount);
  type.Field("invert", &Picture::_invert);
  type.Field("flip", &Picture::_flip);
  type.Field("desaturated", &Picture::_desaturated);
}

void Picture::SetStyle(PictureType type) {
  if (std::exchange(_type, type) != type) MarkChanged();
}
void Picture::SetFillAmount(float amount) {
  amount = Clamp01(amount);
  if (std::exchange(_fillAmount, amount) != amount) MarkChanged();
}
void Picture::SetFillsInverted(bool invert) {
  if (std::exchange(_invert, invert) != invert) MarkChanged();
}
void Picture::SetFlip(PictureFlip flip) {
  if (std::exchange(_flip, flip) != flip) MarkChanged();
}
void Picture::SetDesaturated(bool desaturated) {
  if (std::exchange(_desaturated, desaturated) != desaturated) MarkChanged();
}

void Picture::MakePixelPerfect() {
  if (const std::optional<Source> source = PictureNow())
    SetSize(RoundToInt(source->size.x), RoundToInt(source->size.y));
}

void Picture::Fill(Geometry& geometry) {
  std::optional<Source> source = PictureNow();
  const Rect where = DrawRect();
  if (!source || where.w <= 0 || where.h <= 0 || Alpha() <= 0) return;
  if (_flip == PictureFlip::Horizontally || _flip == PictureFlip::Both) {
    source->uv = {source->uv.x + source->uv.w, source->uv.y, -source->uv.w, source->uv.h};
    std::swap(source->border.x, source->border.z);
  }
  if (_flip == PictureFlip::Vertically || _flip == PictureFlip::Both) {
    source->uv = {source->uv.x, source->uv.y + source->uv.h, source->uv.w, -source->uv.h};
    std::swap(source->border.y, source->border.w);
  }
  const Color32 color(Tint());
  switch (_type) {
    case PictureType::Simple:
      return geometry.AddQuad(where, source->uv, color);
    case PictureType::Sliced:
      return FillSliced(geometry, where, *source, color);
    case PictureType::Tiled:
      return FillTiled(geometry, where, *source, color);
    case PictureType::Filled:
      return FillPart(geometry, where, source->uv, color);
  }
}

void Picture::FillSliced(Geometry& geometry, const Rect& where, const Source& source, Color32 color) const {
  // If the borders do not fit, they shrink together.
  const Vec4& border = source.border;
  const float across = std::min(1.0f, where.w / std::max(1e-6f, border.x + border.z));
  const float upward = std::min(1.0f, where.h / std::max(1e-6f, border.y + border.w));
  const Vec2 size = glm::max(source.size, Vec2(1e-6f));
  const std::array<float, 4> x = {where.x, where.x + border.x * across, where.x + where.w - border.z * across,
                                  where.x + where.w};
  const std::array<float, 4> y = {where.y, where.y + border.y * upward, where.y + where.h - border.w * upward,
                                  where.y + where.h};
  const std::array<float, 4> u = {source.uv.x, source.uv.x + source.uv.w * border.x / size.x,
                                  source.uv.x + source.uv.w * (1 - border.z / size.x),
                                  source.uv.x + source.uv.w};
  const std::array<float, 4> v = {source.uv.y, source.uv.y + source.uv.h * border.y / size.y,
                                  source.uv.y + source.uv.h * (1 - border.w / size.y),
                                  source.uv.y + source.uv.h};
  for (size_t i = 0; i < 3; ++i) {
    for (size_t j = 0; j < 3; ++j) {
      if (x[i + 1] <= x[i] || y[j + 1] <= y[j]) continue;
      geometry.AddQuad({x[i], y[j], x[i + 1] - x[i], y[j + 1] - y[j]},
                       {u[i], v[j], u[i + 1] - u[i], v[j + 1] - v[j]}, color);
    }
  }
}

void Picture::FillTiled(Geometry& geometry, const Rect& where, const Source& source, Color32 color) const {
  const Vec2 tile = source.size;
  if (tile.x < 1 || tile.y < 1) return;
  for (float y = 0; y < where.h; y += tile.y) {
    for (float x = 0; x < where.w; x += tile.x) {
      const float w = std::min(tile.x, where.w - x), h = std::min(tile.y, where.h - y);
      geometry.AddQuad({where.x + x, where.y + y, w, h},
                       {source.uv.x, source.uv.y, source.uv.w * w / tile.x, source.uv.h * h / tile.y}, color);
    }
  }
}

void Picture::FillPart(Geometry& geometry, const Rect& where, const Rect& uv, Color32 color) const {
  if (_fillAmount <= 0) return;
  if (_direction == FillDirection::Horizontal || _direction == FillDirection::Vertical) {
    const bool across = _direction == FillDirection::Horizontal;
    const float from = _invert ? 1 - _fillAmount : 0;
    Rect part = where, cut = uv;
    (across ? part.x : part.y) += (across ? where.w : where.h) * from;
    (across ? cut.x : cut.y) += (across ? uv.w : uv.h) * from;
    (across ? part.w : part.h) *= _fillAmount;
    (across ? cut.w : cut.h) *= _fillAmount;
    return geometry.AddQuad(part, cut, color);
  }

  // The filled part follows a clock hand from the top, clockwise or the other way. Its center is the bottom
  // left corner, the middle of the bottom, or the middle of the picture.
  const std::vector<Corner> whole = {
      {{where.x, where.y}, {uv.x, uv.y}},
      {{where.x + where.w, where.y}, {uv.x + uv.w, uv.y}},
      {{where.x + where.w, where.y + where.h}, {uv.x + uv.w, uv.y + uv.h}},
      {{where.x, where.y + where.h}, {uv.x, uv.y + uv.h}},
  };
  Vec2 middle(where.x + where.w * 0.5f, where.y + where.h * 0.5f);
  float begin = 90, turn = 360;  // degrees; the hand begins upward
  if (_direction == FillDirection::Radial90) {
    middle = {where.x, where.y};
    turn = 90;
  } else if (_direction == FillDirection::Radial180) {
    middle.y = where.y;
    begin = 180;
    turn = 180;
  }
  if (_invert) begin -= turn;
  const float end = begin + (_invert ? 1 : -1) * turn * _fillAmount;
  const auto direction = [](float degrees) {
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    return Vec2(std::cos(angle), std::sin(angle));
  };
  // Takes less than a half turn at a time, so that each part can be cut out by two lines.
  const float low = std::min(begin, end), high = std::max(begin, end);
  for (float from = low; from < high - 1e-4f; from += 90) {
    const float to = std::min(from + 90, high);
    AddShape(geometry, Cut(Cut(whole, middle, direction(from)), middle, -direction(to)), color);
  }
}
