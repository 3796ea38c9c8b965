#pragma once

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/objects/Layout.h"

// Divides the navigation mesh into hexagonal cells, and keeps track of what stands on them. The grid is at
// height 0, and each cell has two corners along z. Callers identify a cell by a grid vector (x, 0, y) of
// axial coordinates. Internally it is a single integer, its signature.
class HexGridManager final : public Component {
 public:
  static void Describe(Type<HexGridManager>& type);

  // What callers get for an object that the grid follows, and for a cell that is kept free.
  class Occupant {
   public:
    virtual ~Occupant() = default;
  };
  class Reservation {
   public:
    virtual ~Reservation() = default;
  };

  float GridSize = 0.25f;     // from the middle of a cell to a corner
  int32_t GridRowMax = 1024;  // cells along an axis: a power of two

  // Shows tiles under the occupants. In the developer overlay, every cell gets a hexagon, too.
  bool ShowDebug = false;
  Ref<Template> OccupiedTilePrefab, DestinationTilePrefab;
  Ref<Material> debugHexVacantMaterial;
  float OccupiedDebugYPosition = 0.002f, UnoccupiedDebugYPosition = 0.001f;

  // Finds all cells that are connected to the one at the origin. Occupants stay.
  void RebuildFromNavMesh();

  // --- cells
  Vec3 PositionToGrid(Vec3 position) const;
  Vec3 GridToPosition(Vec3 grid) const;
  Vec3 GridToPosition(int32_t x, int32_t y) const;
  int32_t GridDistanceBetweenVectors(Vec3 a, Vec3 b, int32_t maxDistance) const;

  // --- occupied cells
  // May lie outside the mesh. Of several, the one that is reached first by walking in the given direction.
  Vec3 GetClosestVacantNeighbor(Vec3 destination, Vec3 direction = Vec3(0));
  Vec3 GetClosestVacantNeighbor(const Object& destination, Vec3 direction = Vec3(0));

  void OnCreated() override { DetermineExponent(); }
  void OnFrame() override;
  void OnLateFrame() override;

  // --- used only by tests so far
  void ReportStats() const;
  int32_t GridRowMaxHalf() const { return _gridRowMaxHalf; }
  Vec3 SnapPositionToGrid(Vec3 position) const;
  bool IsValid(Vec3 grid) const;  // on the navigation mesh
  std::vector<Vec3> GetAllWorldPositions() const;
  std::array<Vec3, 6> GetNeighborPositions(Vec3 position) const;
  bool IsOccupied(Vec3 grid) const;
  bool IsOccupied(Vec3 grid, const Ref<Occupant>& except) const;
  bool IsOccupied(Vec3 grid, const Ref<Reservation>& except) const;
  void GetOccupants(Vec3 grid, std::vector<Ref<Object>>& objects) const;
  // Gives -1 and logs a warning unless both follow an object.
  int32_t GridDistanceBetweenOccupants(const Ref<Occupant>& a, const Ref<Occupant>& b,
                                       int32_t maxDistance) const;
  // Covers `magnitude` rings around the object's cell. If the cell changes, the object gets "OnGridChanged".
  Ref<Occupant> CreateOccupant(Object& tracked, int32_t magnitude);
  Ref<Reservation> CreateReservation(Vec3 position);
  void ReturnOccupant(Ref<Occupant>& occupant);
  void ReturnReservation(Ref<Reservation>& reservation);

 private:
  struct IntVector2 {
    int32_t x = 0, y = 0;
  };
  using IntList = std::vector<int32_t>;

  struct InternalOccupant final : Tracked, Occupant, Reservation {
    static inline int32_t IdCounter = 0;
    const int32_t id = IdCounter++;
    Ref<Object> tracked;
    int32_t sig = 0;
    int32_t magnitude = 0;
    std::vector<Ref<Object>> debugVisuals;
  };

  // Queries run every frame for many objects, so what they need is reused.
  template <class T>
  class GenericPool {
   public:
    T& GetObject() {
      if (_free.empty()) return *_all.emplace_back(std::make_unique<T>());
      T& object = *_free.back();
      _free.pop_back();
      return object;
    }
    void ReturnObject(T& object) { _free.push_back(&object); }
    std::string Stats(const std::string& what) const {
      return "GenericPool stats: (" + what + "): " + std::to_string(_free.size()) + " in queue, " +
             std::to_string(_all.size() - _free.size()) + " outstanding, " + std::to_string(_all.size()) +
             " max";
    }

   private:
    std::vector<std::unique_ptr<T>> _all;
    std::vector<T*> _free;
  };

  static constexpr std::array<IntVector2, 6> neighborVectors{
      {{1, 0}, {1, -1}, {0, -1}, {-1, 0}, {-1, 1}, {0, 1}}};

  void DetermineExponent();
  int32_t GetGridSig(IntVector2 cell) const;
  int32_t GetGridSig(Vec3 grid) const;
  IntVector2 SigToGrid(int32_t sig) const;
  IntVector2 CellAt(Vec3 position) const;
  Vec3 CenterOf(int32_t sig) const;
  void FillValidGrids();

  // The caller must return the list to the pool.
  IntList& AcquireListOfNeighbors(int32_t sig, int32_t magnitude, bool includeSelf);
  int32_t FindNeighborClosestToPoint(Vec3 center, Vec3 direction, const IntList& candidates) const;
  bool IsOccupiedByAnother(Vec3 grid, const Ref<InternalOccupant>& except) const;

  InternalOccupant& Create(const Ref<Object>& tracked, Vec3 position, int32_t magnitude);
  void Release(const Ref<InternalOccupant>& occupant);
  void Occupy(InternalOccupant& occupant);
  void Vacate(const InternalOccupant& occupant);

  void UpdateDebugVisuals(InternalOccupant& occupant, const IntList& footprint);
  static void DestroyVisuals(InternalOccupant& occupant);

  IntList _validGrids;                                     // sorted
  std::unordered_map<int32_t, IntList*> _occupantBuckets;  // the occupants' ids, by cell
  std::vector<InternalOccupant*> _occupants;
  int32_t _exponent = 10;
  int32_t _gridRowMaxHalf = 512;
  GenericPool<IntList> _intListPool;
  GenericPool<InternalOccupant> _occupantPool;
  std::unique_ptr<Mesh> _debugMesh;
};
