#include "engine/drawing/StillPicture.h"

namespace {

template <class T>
size_t HashOf(const T& plain) {
  return std::hash<std::string_view>()({reinterpret_cast<const char*>(&plain), sizeof plain});
}

size_t MarkOf(const DrawCall& call) {
  return HashOf(std::array<size_t, 6>{HashOf(call.place), call.mesh->Order(), call.mesh->Changes(),
                                      static_cast<size_t>(call.part), call.material->Order(),
                                      HashOf(call.material->UsedShader().Get())});
}

}  // namespace

DrawList* StillPicture::TakeFrom(DrawList& list, const Mat4& view, const RenderTexture& target) {
  if (!_picture || _picture->Width() != target.Width() || _picture->Height() != target.Height()) {
    _picture = std::make_unique<RenderTexture>(target.Width(), target.Height(), target.Format());
    _markOfPicture.reset();
  }
  size_t markOfAll = HashOf(view);
  _still.Clear();
  _marks.clear();
  list.MoveTo(_still, [&](const DrawCall& call) {
    if (!call.bones.empty()) return false;
    const bool standsStill = std::ranges::binary_search(_marksBefore, _marks.emplace_back(MarkOf(call)));
    if (standsStill) markOfAll += _marks.back();
    return standsStill;
  });
  std::ranges::sort(_marks);
  std::swap(_marks, _marksBefore);
  return std::exchange(_markOfPicture, markOfAll) == markOfAll ? nullptr : &_still;
}
