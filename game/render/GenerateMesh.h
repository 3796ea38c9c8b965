#pragma once

#include "engine/drawing/Mesh.h"

// Builds simple shapes while the game runs. Each function clears the mesh first. If there are too few
// segments, it uses the minimum.
class GenerateMesh {
 public:
  struct DiskDesc {
    float radius = 1;
    int32_t ringSegments = 1, thetaSegments = 16;
    Vec3 up = Vec3(0, 1, 0);
    std::vector<float> weights;   // each ring's part of the radius, from the middle; evenly spaced if empty
    std::vector<Color32> colors;  // one per ring; the last one is also used for the rest
    bool halfRotation = false;    // each ring is turned half a segment further, not a whole one
    bool useNormal = false;       // if false, the normals point away from the middle
    float rotationAngle = 0;
  };
  struct PlaneDesc {
    Vec3 center = Vec3(0);
    float width = 1, height = 1;
    int32_t widthSegments = 1, heightSegments = 1;
    Vec3 up = Vec3(0, 1, 0);
    bool topLeftCenter = false;  // `center` is the first corner
    float rotationAngle = 0;
    Rect uvRect{0, 0, 1, 1};
  };
  // Two strips that cross along their whole length, which begins at the mesh's origin.
  struct BisectingPlanesDesc {
    float width = 1, height = 1, length = 1;
    int32_t numSegments = 1;
    Vec3 up = Vec3(0, 1, 0), forward = Vec3(0, 0, 1);
    bool stretchUVs = true;  // if false, each segment shows the whole texture
    float startScale = 1, endScale = 1;
    bool useNormals = false;  // if false, they point to the edges, and are 0 at both ends
    Color startColor, endColor;
  };

  static Vec3 Perpendicular(Vec3 vector);  // of length 1

  static void Disk(Mesh& mesh, const DiskDesc& disk);
  static void Plane(Mesh& mesh, const PlaneDesc& plane);
  static void BisectingPlanes(Mesh& mesh, const BisectingPlanesDesc& planes);
  // A flat strip, for an object whose position is `start`.
  static void Line(Mesh& mesh, Vec3 start, Vec3 end, float width, int32_t numSegments = 1,
                   Vec3 up = {0, 1, 0}, bool stretchUVs = false, float endScale = 1, float startScale = 1,
                   bool useNormals = false);

  static void SetPlaneColor(Mesh& mesh, int32_t widthSegments, int32_t heightSegments, Color topLeft,
                            Color topRight, Color bottomLeft, Color bottomRight);
  static void SetMeshColor(Mesh& mesh, Color32 color);
};
