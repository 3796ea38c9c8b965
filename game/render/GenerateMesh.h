#pragma once

#include "engine/drawing/Mesh.h"

// Shapes that are worked out while the game runs. Each builder empties the mesh first; too few segments are
// made enough.
class GenerateMesh {
 public:
  struct DiskDesc {
    float radius = 1;
    int32_t ringSegments = 1, thetaSegments = 16;
    Vec3 up = Vec3(0, 1, 0);
    std::vector<float> weights;   // of the radius, for each ring from the middle; evenly without
    std::vector<Color32> colors;  // for each ring; the last one for those that are left
    bool halfRotation = false;  // a ring is turned against the one before by half a segment, not a whole one
    bool useNormal = false;     // else the normals point away from the middle
    float rotationAngle = 0;
  };
  struct PlaneDesc {
    Vec3 center = Vec3(0);
    float width = 1, height = 1;
    int32_t widthSegments = 1, heightSegments = 1;
    Vec3 up = Vec3(0, 1, 0);
    bool topLeftCenter = false;  // the center is its first corner
    float rotationAngle = 0;
    Rect uvRect{0, 0, 1, 1};
  };
  // Two strips that cross along the way from the mesh's origin.
  struct BisectingPlanesDesc {
    float width = 1, height = 1, length = 1;
    int32_t numSegments = 1;
    Vec3 up = Vec3(0, 1, 0), forward = Vec3(0, 0, 1);
    bool stretchUVs = true;  // else each segment shows the whole texture
    float startScale = 1, endScale = 1;
    bool useNormals = false;  // else they point to the edges, and at both ends nowhere
    Color startColor, endColor;
  };

  static Vec3 Perpendicular(Vec3 vector);  // of length 1

  static void Disk(Mesh& mesh, const DiskDesc& disk);
  static void Plane(Mesh& mesh, const PlaneDesc& plane);
  static void BisectingPlanes(Mesh& mesh, const BisectingPlanesDesc& planes);
  // A flat strip for an object that stands at its start.
  static void Line(Mesh& mesh, Vec3 start, Vec3 end, float width, int32_t numSegments = 1,
                   Vec3 up = {0, 1, 0}, bool stretchUVs = false, float endScale = 1, float startScale = 1,
                   bool useNormals = false);

  static void SetPlaneColor(Mesh& mesh, int32_t widthSegments, int32_t heightSegments, Color topLeft,
                            Color topRight, Color bottomLeft, Color bottomRight);
  static void SetMeshColor(Mesh& mesh, Color32 color);
};
