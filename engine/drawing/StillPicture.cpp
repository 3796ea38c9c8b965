#include "engine/drawing/StillPicture.h"

#include <ctime>

#include "engine/base/HashOf.h"

// Some cards lose their pictures while the machine sleeps.
static int64_t SecondsAsleep() {
  timespec awake, all;
  clock_gettime(CLOCK_MONOTONIC, &awake);
  clock_gettime(CLOCK_BOOTTIME, &all);
  return std::llround(double(all.tv_sec - awake.tv_sec) + double(all.tv_nsec - awake.tv_nsec) / 1e9);
}

bool StillPicture::Fill(const Sight& sight, DrawList& list) {
  std::swap(_before, _now);
  std::ranges::sort(_before, {}, &Seen::mark);
  _now.clear();
  _things.Clear();
  const size_t place = HashOf(sight.view) + HashOf(std::array{sight.width, sight.height});
  size_t marks = MarkOfRest() + HashOf(SecondsAsleep());
  list.MoveTo(_things, [&](const DrawCall& call) {
    const std::optional<size_t> look = call.bones.empty() ? MarkOf(sight, call) : std::nullopt;
    if (!look) return false;
    const size_t mark = HashOf(std::array<size_t, 7>{place, HashOf(call.place), call.mesh->Order(),
                                                     call.mesh->Changes(), static_cast<size_t>(call.part),
                                                     HashOf(call.material->UsedShader().Get()), *look});
    if (!StandsStill(mark)) return false;
    marks += mark;
    return true;
  });
  // Showing the picture costs as much as drawing a few thousand triangles.
  _isShown = _things.Triangles() > 8000;
  if (!_isShown) {
    _things.MoveTo(list, [](const DrawCall&) { return true; });
    return false;
  }
  if (std::exchange(_markOfPicture, marks) != marks) {
    Renew(sight, _things);
    ++_changes;
  }
  Show(sight);
  return true;
}

bool StillPicture::StandsStill(size_t mark) {
  const auto before = std::ranges::lower_bound(_before, mark, {}, &Seen::mark);
  const bool isKnown = before != _before.end() && before->mark == mark;
  _now.push_back({mark, isKnown ? std::min(before->frames + 1, patience) : 0});
  return _now.back().frames == patience;
}

void StillPicture::Fit(std::unique_ptr<RenderTexture>& picture, const Sight& sight) {
  if (picture && picture->Width() == sight.width && picture->Height() == sight.height) return;
  picture = std::make_unique<RenderTexture>(sight.width, sight.height, sight.format);
}

// --- shapes

std::optional<size_t> StillShapes::MarkOf(const Sight&, const DrawCall& call) {
  return call.material->Order();
}

void StillShapes::Renew(const Sight& sight, DrawList& things) {
  Fit(_picture, sight);
  sight.draw(*_picture, things);
}

void StillShapes::Show(const Sight& sight) {
  Graphics::CopyTarget(_picture->Target(), sight.target, sight.width, sight.height, true);
}
