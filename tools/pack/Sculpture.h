#pragma once

#include "engine/drawing/Mesh.h"

// What a surface is made of.
struct Paint {
  Color color;
  float glow = 0, metal = 0;

  Paint Darker(float by = 0.75f) const;
  Paint Mixed(const Paint& other, float t) const;
};

// The bones that move a point.
struct Hold {
  int32_t bone = 0, other = 0;
  float part = 0;  // the share of the other one
};

// Builds a figure's mesh from a few kinds of shapes, each with large planes and slightly softened edges.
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
  // Decides for each point of a shape which bones move it.
  using Holding = std::function<Hold(Vec3 point)>;

  float softness = 0.35f;  // 0: every plane is flat
  float shade = 0.28f;     // how much darker the paint is at the figure's foot
  std::vector<Vec3> eyes;  // if there are any, the figure is only seen from places between them

  // Settings for all shapes that are added from now on.
  struct Manner {
    Mat4 place = Mat4(1);
    float rough = 0;               // how far their corners are moved at random
    float foot = 0;                // how much darker each shape is at its own foot
    std::optional<Paint> stripes;  // on every other side of a loft
    float strokes = 0.07f;         // how much the paint differs from plane to plane
    bool isOpen = false;           // a loft has no ends
  } manner;

  // Joins the rings from the first to the last. `corner` is the distance of the first corner from a ring's x
  // axis, in sides.
  void Loft(const std::vector<Ring>& rings, int32_t sides = 8, const Holding& holding = nullptr,
            float corner = 0.5f);
  void Ball(Vec3 center, Vec3 half, const Paint& paint, Hold hold, int32_t sides = 8,
            Quat turn = Quat(1, 0, 0, 0));
  // A block with cut edges, narrower at its top.
  void Block(Vec3 center, Vec3 half, const Paint& paint, Hold hold, Quat turn = Quat(1, 0, 0, 0),
             float top = 1);
  // A convex outline in the x-y plane, drawn out along z to both sides, with its edges cut.
  void Prism(const std::vector<Vec2>& outline, float halfDepth, float cut, const Paint& paint);
  // Follows the points, with these half widths. If `flat` is below 1, the tube is flattened.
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

  // An upside-down bowl of which only the outside is seen. Its rows have equally many points, and go up from
  // the edge. A last row with one point closes it.
  void Bowl(const std::vector<std::vector<Vec3>>& rows, const std::vector<Paint>& paints,
            const Holding& holding);
  // A flat piece with a convex outline. It is only seen from the side on which its corners run
  // counterclockwise. Each corner has its own hold.
  void Plane(const std::vector<Vec3>& outline, const Paint& paint, const std::vector<Hold>& holds);

  // Call this after adding all shapes. It removes the triangles that nobody can see, and reverses the order
  // of the others: later shapes mostly cover earlier ones, so it is cheaper to draw them first.
  void LeaveOutHidden();
  // The bones are not turned in the bind pose; each one only has a place.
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
    std::vector<size_t> striped;                // indices of faces, ascending
    bool isOpen = false;                        // has an edge through which its inside can be seen
  };
  struct Vertex {
    Vec3 position, normal;
    Paint paint;
    Hold hold;
    Facet facet;
  };

  // The inside of a closed shape, behind all its planes. It hides everything in it.
  struct Inside {
    Bounds bounds;
    std::vector<Vec4> planes;  // they face outward
    int32_t bone = 0;          // the only one that moves the shape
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

// The turn that points the y axis in this direction.
Quat Along(Vec3 direction);
