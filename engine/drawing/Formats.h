#pragma once

#include "json/Enum.h"

// The formats of textures and meshes, without the code that draws them.
JSON_ENUM(PixelFormat, Rgba8, Rgb565, R8, RHalf, RFloat, RInt, RgHalf, RgFloat, RgInt, RgbaHalf,
          DepthStencil);
JSON_ENUM(TextureFilter, Point, Linear, Trilinear);
JSON_ENUM(TextureWrap, Clamp, Repeat);
JSON_ENUM(Topology, Triangles, Lines, LineStrip);
