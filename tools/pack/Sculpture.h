#pragma once

#include "engine/drawing/Mesh.h"

// What a surface is made of.
struct Paint {
  Color color;
  float glow = 0, metal = 0;

  Paint Darker(float by = 0.75f) const;
  Paint Mixed(const Paint& other, float t) const;
};

// Which bones carry a point.
struct Hold {
  int32_t bone = 0, other = 0;
  float part = 0;  // of the other one
};

// Carves a figure's mesh out of a few kinds of shape, each with large planes and slightly softened edges.
class Sculpture {
 public:
  // A cut through a shape: half its width and depth around a center. Its plane faces along `turn`'s y axis.
  struct Ring {
    Vec3 center = Vec3(0);
    Vec2 half = Vec2(0.1f);
    Paint paint;
    Hold hold;
    float square = 0;  // 0 is round, 1 nearly a box
    Quat turn = Quat(1, 0, 0, 0);
  };
  // Decides for each point of a shape which bones carry it.
  using Holding = std::function<Hold(Vec3 point)>;

  float softness = 0.35f;  // 0: every plane is flat
  float shade = 0.28f;     // how much darker it is painted at its foot
  std::vector<Vec3> eyes;  // if any: it is only seen from places between these

  // How the shapes come out that are carved from now on.
  struct Manner {
    Mat4 place = Mat4(1);
    float rough = 0;               // how far their corners stray
    float foot = 0;                // how much darker each is at its own foot
    std::optional<Paint> stripes;  // on every other side of a loft
    float strokes = 0.07f;         // how much the paint differs from plane to plane
    bool isOpen = false;           // a loft has no lids
  } manner;

  // Joins the rings from the first to the last. The first corner lies so many sides away from a ring's x
  // axis.
  void Loft(const std::vector<Ring>& rings, int32_t sides = 8, const Holding& holding = nullptr,
            float corner = 0.5f);
  void Ball(Vec3 center, Vec3 half, const Paint& paint, Hold hold, int32_t sides = 8,
            Quat turn = Quat(1, 0, 0, 0));
  // A block with cut edges, narrower at its top.
  void Block(Vec3 center, Vec3 half, const Paint& paint, Hold hold, Quat turn = Quat(1, 0, 0, 0),
             float top = 1);
  // A convex outline in the x-y plane, drawn out along z to both sides, with its edges cut.
  void Prism(const std::vector<Vec2>& outline, float halfDepth, float cut, const Paint& paint);
  // Follows the points, with half widths across; flattened below 1.
  void Tube(const std::vector<Vec3>& path, const std::vector<float>& halves, const Paint& paint, Hold hold,
            int32_t sides = 6, float flat = 1, const Holding& holding = nullptr, Paint end = {{0, 0, 0, 0}});
  // A ring of metal or light around an axis.
  void Hoop(Vec3 center, float radius, float half, const Paint& paint, Hold hold, Quat turn,
            int32_t sides = 20);
  // Flat shapes around a middle that is raised on both sides: leaves, shields, feathers. The outline lies in
  // the x-y plane of the turn.
  void Leaf(Vec3 center, const std::vector<Vec2>& outline, float thick, const Paint& paint, Hold hold,
            Quat turn = Quat(1, 0, 0, 0), const Paint* edge = nullptr);
  // Cloth with two sides: rows of equally many points from top to bottom.
  void Sheet(const std::vector<std::vector<Vec3>>& rows, const Paint& outside, const Paint& inside,
             const Holding& holding, const Paint* hem = nullptr);

  // A bowl turned upside down, of which only the outside is seen: rows of equally many points around it,
  // upwards from its edge. A last row of one point closes it.
  void Bowl(const std::vector<std::vector<Vec3>>& rows, const std::vector<Paint>& paints,
            const Holding& holding);
  // A flat piece with a convex outline, seen from one side only: from where its corners run counterclockwise.
  // It has a hold for each of them.
  void Plane(const std::vector<Vec3>& outline, const Paint& paint, const std::vector<Hold>& holds);

  // Once all is carved: leaves out the triangles that nobody can see, and turns the others' order around.
  // What was carved later mostly lies over the rest; drawn first, it saves painting what it covers.
  void LeaveOutHidden();
  // Bones whose children have no turn of their own: each only has a place.
  std::unique_ptr<Mesh> Finish(const std::vector<std::string>& boneNames,
                               const std::vector<Vec3>& bones) const;
  Bounds Extent() const;

 private:
  struct Corner {
    Vec3 position;
    Paint paint;
    Hold hold;
  };
  struct Shape {
    std::vector<Corner> corners;
    std::vector<std::array<int32_t, 4>> faces;  // the last may be -1
    std::vector<size_t> striped;                // faces, in their order
    bool isOpen = false;                        // has an edge through which its inside can be seen
  };
  struct Vertex {
    Vec3 position, normal;
    Paint paint;
    Hold hold;
    Facet facet;
  };

  // Where a closed shape hides what lies in it: behind all its planes.
  struct Inside {
    Bounds bounds;
    std::vector<Vec4> planes;  // they face outward
    int32_t bone = 0;          // moves all of it
  };

  void Place(Shape& shape) const;
  void Add(Shape shape);
  void AddInside(const Shape& shape);
  bool IsBuried(std::span<const Vertex, 3> triangle) const;
  bool IsTurnedAway(std::span<const Vertex, 3> triangle) const;

  std::vector<Vertex> _vertices;  // three for each triangle
  std::vector<Inside> _insides;
  uint32_t _chance = 1;
};

// The turn that leads the y axis to a direction.
Quat Along(Vec3 direction);
