#include "game/common/hexgrid/HexGridManager.h"

#include <bit>

#include "engine/drawing/DeveloperOverlay.h"
#include "engine/drawing/Renderer.h"
#include "engine/navigation/NavMesh.h"
#include "game/cellar/LoggingManager.h"
#include "game/common/hexgrid/Hex.h"

static const Json::Registered<HexGridManager> registered;

namespace {

constexpr float sqrtThree = 1.7320508f, oneThird = 0.33333334f, twoThirds = 0.6666667f, threeHalves = 1.5f;

Vec3 GridVector(int32_t x, int32_t y) {
  return {static_cast<float>(x), 0, static_cast<float>(y)};
}

}  // namespace

void HexGridManager::Describe(Type<HexGridManager>& type) {
  type.Base<Component>();
  type.Field("GridSize", &HexGridManager::GridSize);
  type.Field("GridRowMax", &HexGridManager::GridRowMax);
  type.Field("ShowDebug", &HexGridManager::ShowDebug);
  type.Field("OccupiedTilePrefab", &HexGridManager::OccupiedTilePrefab);
  type.Field("DestinationTilePrefab", &HexGridManager::DestinationTilePrefab);
  type.Field("debugHexVacantMaterial", &HexGridManager::debugHexVacantMaterial);
  type.Field("OccupiedDebugYPosition", &HexGridManager::OccupiedDebugYPosition);
  type.Field("UnoccupiedDebugYPosition", &HexGridManager::UnoccupiedDebugYPosition);
  type.Operation("RebuildFromNavMesh", &HexGridManager::RebuildFromNavMesh);
}

// --- cells

// If a row would have no cells, the signatures stay as they were.
void HexGridManager::DetermineExponent() {
  if (GridRowMax < 1) return;
  _exponent = static_cast<int32_t>(std::bit_width(static_cast<uint32_t>(GridRowMax))) - 1;
  _gridRowMaxHalf = GridRowMax / 2;
}

int32_t HexGridManager::GetGridSig(IntVector2 cell) const {
  return static_cast<int32_t>(int64_t{cell.x} + _gridRowMaxHalf +
                              ((int64_t{cell.y} + _gridRowMaxHalf) << _exponent));
}

int32_t HexGridManager::GetGridSig(Vec3 grid) const {
  return GetGridSig(IntVector2{RoundHalfToEven(grid.x), RoundHalfToEven(grid.z)});
}

HexGridManager::IntVector2 HexGridManager::SigToGrid(int32_t sig) const {
  const int32_t row = 1 << _exponent;
  return {sig % row - _gridRowMaxHalf, (sig >> _exponent) % row - _gridRowMaxHalf};
}

// Rounding each coordinate by itself finds the cell or one of its neighbors.
HexGridManager::IntVector2 HexGridManager::CellAt(Vec3 position) const {
  const float q = (1 / GridSize) * (oneThird * (position.x * sqrtThree) - position.z * oneThird);
  const float r = (1 / GridSize) * (position.z * twoThirds);
  const auto distance = [q, r](IntVector2 cell) {
    const auto x = static_cast<float>(cell.x), y = static_cast<float>(cell.y);
    return (std::abs(x - q) + std::abs(y - r) + std::abs(x + y - q - r)) * 0.5f;
  };
  const IntVector2 rounded{RoundHalfToEven(q), RoundHalfToEven(r)};
  IntVector2 best = rounded;
  for (const IntVector2 step : neighborVectors) {
    const IntVector2 neighbor{rounded.x + step.x, rounded.y + step.y};
    if (distance(neighbor) < distance(best)) best = neighbor;
  }
  return best;
}

Vec3 HexGridManager::CenterOf(int32_t sig) const {
  const auto [x, y] = SigToGrid(sig);
  return GridToPosition(x, y);
}

Vec3 HexGridManager::PositionToGrid(Vec3 position) const {
  const auto [x, y] = CellAt(position);
  return GridVector(x, y);
}

Vec3 HexGridManager::GridToPosition(Vec3 grid) const {
  return GridToPosition(RoundHalfToEven(grid.x), RoundHalfToEven(grid.z));
}

Vec3 HexGridManager::GridToPosition(int32_t x, int32_t y) const {
  const Vec3 grid = GridVector(x, y);
  return {(grid.x + grid.z * 0.5f) * (GridSize * sqrtThree), 0, grid.z * (GridSize * threeHalves)};
}

Vec3 HexGridManager::SnapPositionToGrid(Vec3 position) const {
  return GridToPosition(PositionToGrid(position));
}

bool HexGridManager::IsValid(Vec3 grid) const {
  return std::ranges::binary_search(_validGrids, GetGridSig(grid));
}

std::vector<Vec3> HexGridManager::GetAllWorldPositions() const {
  std::vector<Vec3> centers;
  for (const int32_t sig : _validGrids) centers.push_back(CenterOf(sig));
  return centers;
}

std::array<Vec3, 6> HexGridManager::GetNeighborPositions(Vec3 position) const {
  const IntVector2 cell = CellAt(position);
  std::array<Vec3, 6> centers;
  std::ranges::transform(neighborVectors, centers.begin(),
                         [&](IntVector2 step) { return GridToPosition(cell.x + step.x, cell.y + step.y); });
  return centers;
}

int32_t HexGridManager::GridDistanceBetweenVectors(Vec3 a, Vec3 b, int32_t maxDistance) const {
  const IntVector2 from = CellAt(a), to = CellAt(b);
  const int32_t x = from.x - to.x, y = from.y - to.y;
  return std::min((std::abs(x) + std::abs(y) + std::abs(x + y)) / 2, maxDistance);
}

// Goes ring by ring. Each ring begins at its corner in the first direction.
HexGridManager::IntList& HexGridManager::AcquireListOfNeighbors(int32_t sig, int32_t magnitude,
                                                                bool includeSelf) {
  IntList& sigs = _intListPool.GetObject();
  sigs.clear();
  if (includeSelf) sigs.push_back(sig);
  const IntVector2 center = SigToGrid(sig);
  for (int32_t ring = 1; ring <= magnitude; ++ring) {
    for (size_t side = 0; side < neighborVectors.size(); ++side) {
      const IntVector2 out = neighborVectors[side],
                       along = neighborVectors[(side + 2) % neighborVectors.size()];
      for (int32_t i = 0; i < ring; ++i) {
        sigs.push_back(GetGridSig(
            IntVector2{center.x + out.x * ring + along.x * i, center.y + out.y * ring + along.y * i}));
      }
    }
  }
  return sigs;
}

// --- the navigation mesh

void HexGridManager::RebuildFromNavMesh() {
  const auto start = std::chrono::steady_clock::now();
  _validGrids.clear();
  if (GridRowMax > 0 && std::has_single_bit(static_cast<uint32_t>(GridRowMax))) {
    DetermineExponent();
    FillValidGrids();
  } else {
    LoggingManager::LogError("GridManager: Invalid GridRowMax, must be Power of Two");
  }
  const auto took =
      std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - start);
  LoggingManager::Log("GridManager: Setup took " + std::to_string(took.count()) + "ms");
}

// Spreads from the origin as far as the mesh and the signatures allow.
void HexGridManager::FillValidGrids() {
  const float sampleRadius = std::max(0.2f, GridSize * 0.5f);
  const auto inRange = [this](int32_t coordinate) {
    return coordinate >= -_gridRowMaxHalf && coordinate < _gridRowMaxHalf;
  };
  IntList stack = {GetGridSig(IntVector2{})};
  std::unordered_set<int32_t> met = {stack.back()};
  size_t largestStack = 0;
  while (!stack.empty()) {
    largestStack = std::max(largestStack, stack.size());
    const int32_t sig = stack.back();
    stack.pop_back();
    if (!NavMesh::SamplePosition(CenterOf(sig), sampleRadius)) continue;
    _validGrids.push_back(sig);
    const IntVector2 cell = SigToGrid(sig);
    for (const IntVector2 step : neighborVectors) {
      const IntVector2 neighbor{cell.x + step.x, cell.y + step.y};
      if (!inRange(neighbor.x) || !inRange(neighbor.y)) continue;
      if (met.insert(GetGridSig(neighbor)).second) stack.push_back(GetGridSig(neighbor));
    }
  }
  std::ranges::sort(_validGrids);

  if (_validGrids.empty()) {
    return LoggingManager::LogError(
        "Unable to find any possible grid units in this scene. Make sure you have baked a nav mesh, and that "
        "the nav mesh includes the world origin (0,0)");
  }
  LoggingManager::Log("Hex spaces on NavMesh found: " + std::to_string(_validGrids.size()));
  LoggingManager::Log("Max stack size during search: " + std::to_string(largestStack));
}

void HexGridManager::ReportStats() const {
  LoggingManager::Log(_intListPool.Stats("IntList"));
  LoggingManager::Log(_occupantPool.Stats("InternalOccupant"));
  LoggingManager::Log("Hex spaces on NavMesh: " + std::to_string(_validGrids.size()));
}

// --- occupied cells

bool HexGridManager::IsOccupiedByAnother(Vec3 grid, const Ref<InternalOccupant>& except) const {
  const auto bucket = _occupantBuckets.find(GetGridSig(grid));
  if (bucket == _occupantBuckets.end()) return false;
  return std::ranges::any_of(*bucket->second, [&except](int32_t id) { return !except || id != except->id; });
}

bool HexGridManager::IsOccupied(Vec3 grid) const {
  return IsOccupiedByAnother(grid, nullptr);
}

bool HexGridManager::IsOccupied(Vec3 grid, const Ref<Occupant>& except) const {
  return IsOccupiedByAnother(grid, As<InternalOccupant>(except));
}

bool HexGridManager::IsOccupied(Vec3 grid, const Ref<Reservation>& except) const {
  return IsOccupiedByAnother(grid, As<InternalOccupant>(except));
}

void HexGridManager::GetOccupants(Vec3 grid, std::vector<Ref<Object>>& objects) const {
  objects.clear();
  const auto bucket = _occupantBuckets.find(GetGridSig(grid));
  if (bucket == _occupantBuckets.end()) return;
  for (const int32_t id : *bucket->second) {
    const auto occupant = std::ranges::find(_occupants, id, &InternalOccupant::id);
    if (occupant != _occupants.end() && (*occupant)->tracked) objects.push_back((*occupant)->tracked);
  }
}

Vec3 HexGridManager::GetClosestVacantNeighbor(const Object& destination, Vec3 direction) {
  return GetClosestVacantNeighbor(destination.Position(), direction);
}

Vec3 HexGridManager::GetClosestVacantNeighbor(Vec3 destination, Vec3 direction) {
  const auto isTaken = [this](int32_t sig) { return _occupantBuckets.contains(sig); };
  const int32_t wanted = GetGridSig(CellAt(destination));
  int32_t found = wanted;
  for (int32_t magnitude = 1; isTaken(found); ++magnitude) {
    IntList& vacant = AcquireListOfNeighbors(wanted, magnitude, false);
    std::erase_if(vacant, isTaken);
    if (!vacant.empty()) found = FindNeighborClosestToPoint(destination, direction, vacant);
    _intListPool.ReturnObject(vacant);
  }
  const auto [x, y] = SigToGrid(found);
  return GridVector(x, y);
}

// If several fit equally well, the first one wins. Without a direction, that is the first of all.
int32_t HexGridManager::FindNeighborClosestToPoint(Vec3 center, Vec3 direction,
                                                   const IntList& candidates) const {
  return *std::ranges::max_element(
      candidates, {}, [&](int32_t sig) { return Dot(direction, Normalize(center - CenterOf(sig))); });
}

int32_t HexGridManager::GridDistanceBetweenOccupants(const Ref<Occupant>& a, const Ref<Occupant>& b,
                                                     int32_t maxDistance) const {
  const Ref<InternalOccupant> first = As<InternalOccupant>(a), second = As<InternalOccupant>(b);
  if (!first || !second) {
    LoggingManager::LogWarning("One of these occupants is null wtf!");
    return -1;
  }
  if (!first->tracked || !second->tracked) {
    LoggingManager::LogWarning(
        "Unable to calculate grid distances between two occupants that do not track GameObjects");
    return -1;
  }
  return GridDistanceBetweenVectors(first->tracked->Position(), second->tracked->Position(), maxDistance);
}

// --- occupants

Ref<HexGridManager::Occupant> HexGridManager::CreateOccupant(Object& tracked, int32_t magnitude) {
  return &Create(&tracked, tracked.Position(), magnitude);
}

Ref<HexGridManager::Reservation> HexGridManager::CreateReservation(Vec3 position) {
  return &Create(nullptr, position, 0);
}

void HexGridManager::ReturnOccupant(Ref<Occupant>& occupant) {
  Release(As<InternalOccupant>(std::exchange(occupant, nullptr)));
}

void HexGridManager::ReturnReservation(Ref<Reservation>& reservation) {
  Release(As<InternalOccupant>(std::exchange(reservation, nullptr)));
}

HexGridManager::InternalOccupant& HexGridManager::Create(const Ref<Object>& tracked, Vec3 position,
                                                         int32_t magnitude) {
  InternalOccupant& occupant = _occupantPool.GetObject();
  occupant.tracked = tracked;
  occupant.magnitude = magnitude;
  occupant.sig = GetGridSig(CellAt(position));
  Occupy(occupant);
  return *_occupants.emplace_back(&occupant);
}

void HexGridManager::Release(const Ref<InternalOccupant>& occupant) {
  if (std::erase(_occupants, occupant.Get()) == 0) return;
  DestroyVisuals(*occupant);
  Vacate(*occupant);
  occupant->tracked = nullptr;
  _occupantPool.ReturnObject(*occupant);
}

void HexGridManager::Occupy(InternalOccupant& occupant) {
  IntList& footprint = AcquireListOfNeighbors(occupant.sig, occupant.magnitude, true);
  for (const int32_t sig : footprint) {
    IntList*& bucket = _occupantBuckets[sig];
    if (!bucket) {
      bucket = &_intListPool.GetObject();
      bucket->clear();
    }
    if (std::ranges::find(*bucket, occupant.id) == bucket->end()) bucket->push_back(occupant.id);
  }
  if (ShowDebug && OccupiedTilePrefab) UpdateDebugVisuals(occupant, footprint);
  _intListPool.ReturnObject(footprint);
}

void HexGridManager::Vacate(const InternalOccupant& occupant) {
  IntList& footprint = AcquireListOfNeighbors(occupant.sig, occupant.magnitude, true);
  for (const int32_t sig : footprint) {
    const auto bucket = _occupantBuckets.find(sig);
    if (bucket == _occupantBuckets.end()) continue;
    std::erase(*bucket->second, occupant.id);
    if (!bucket->second->empty()) continue;
    _intListPool.ReturnObject(*bucket->second);
    _occupantBuckets.erase(bucket);
  }
  _intListPool.ReturnObject(footprint);
}

// Goes by index, because an object that is sent "OnGridChanged" may create or return occupants.
void HexGridManager::OnFrame() {
  for (size_t i = 0; i < _occupants.size(); ++i) {
    InternalOccupant& occupant = *_occupants[i];
    if (!occupant.tracked) continue;
    const int32_t sig = GetGridSig(CellAt(occupant.tracked->Position()));
    if (sig == occupant.sig) continue;
    Vacate(occupant);
    occupant.sig = sig;
    Occupy(occupant);
    occupant.tracked->Send("OnGridChanged");
  }
  if (ShowDebug) return;
  for (InternalOccupant* occupant : _occupants) DestroyVisuals(*occupant);
}

// --- debug display

void HexGridManager::UpdateDebugVisuals(InternalOccupant& occupant, const IntList& footprint) {
  const Ref<Template> layout = occupant.tracked ? OccupiedTilePrefab : DestinationTilePrefab;
  if (!layout) return;
  for (size_t i = 0; i < footprint.size(); ++i) {
    if (i == occupant.debugVisuals.size()) {
      const Ref<Object> made = occupant.debugVisuals.emplace_back(Object::Copy(layout->Root()));
      if (const Ref<Hex> hex = made->Get<Hex>()) hex->GridSize = GridSize * (occupant.tracked ? 0.9f : 0.8f);
      made->SetParent(&Owner());
    }
    Object& tile = *occupant.debugVisuals[i];
    tile.SetPosition(CenterOf(footprint[i]) + Vec3(0, OccupiedDebugYPosition, 0));
    tile.SetActive(std::ranges::binary_search(_validGrids, footprint[i]));
  }
}

void HexGridManager::DestroyVisuals(InternalOccupant& occupant) {
  for (const Ref<Object>& tile : occupant.debugVisuals) Object::Destroy(tile);
  occupant.debugVisuals.clear();
}

void HexGridManager::OnLateFrame() {
  if (!DeveloperOverlay::shown || !debugHexVacantMaterial) return;
  if (!_debugMesh) _debugMesh = HexModel::CreateHexMesh(GridSize);
  for (const int32_t sig : _validGrids) {
    Mat4 place(1);
    place[3] = Vec4(CenterOf(sig) + Vec3(0, UnoccupiedDebugYPosition, 0), 1);
    DrawOnce::Mesh(_debugMesh.get(), place, debugHexVacantMaterial);
  }
}
