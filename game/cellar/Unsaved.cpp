#include "game/cellar/Unsaved.h"

#include "engine/base/Log.h"
#include "game/cellar/ServerTime.h"

namespace {

constexpr int64_t calm = 3;  // seconds without a change; players who build a team tap more often

std::vector<Unsaved*> waiting;

}  // namespace

void Unsaved::Changed(Action<> save) {
  Saved();
  _save = std::move(save);
  _soon.At(ServerTime::Now + calm, [this] { Save(); });
  waiting.push_back(this);
}

void Unsaved::Saved() {
  std::erase(waiting, this);
  _soon.Cancel();
}

void Unsaved::Keep(Action<> save) {
  if (std::ranges::count(waiting, this) > 0) return;  // something newer will be saved soon
  _save = std::move(save);
  waiting.push_back(this);
}

void Unsaved::Save() {
  Saved();
  const Action<> save = std::move(_save);
  Guarded(save, [] { return "what was to be saved"; });
}

void Unsaved::SaveAll() {
  for (size_t left = waiting.size(); left > 0 && !waiting.empty(); --left) waiting.front()->Save();
}
