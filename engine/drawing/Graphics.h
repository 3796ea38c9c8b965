#pragma once

#include "engine/drawing/Formats.h"
#include "engine/drawing/Image.h"

JSON_ENUM(BlendFactor, Zero, One, SrcColor, OneMinusSrcColor, DstColor, OneMinusDstColor, SrcAlpha,
          OneMinusSrcAlpha, DstAlpha, OneMinusDstAlpha);
JSON_ENUM(Compare, Never, Less, Equal, LessEqual, Greater, NotEqual, GreaterEqual, Always);
JSON_ENUM(StencilAction, Keep, Zero, Replace, Increment, Decrement, Invert);
JSON_ENUM(Cull, None, Back, Front);

// How a draw call is combined with what is already in the picture.
struct DrawState {
  BlendFactor source = BlendFactor::One, target = BlendFactor::Zero;
  Compare depth = Compare::LessEqual;
  bool writeDepth = true;
  Cull cull = Cull::Back;
  bool mirrored = false;  // by a place with a negative scale
  bool writeColor = true;
  float depthOffset = 0;  // below 0: drawn as if it were nearer

  bool stencil = false;
  Compare stencilCompare = Compare::Always;
  int32_t stencilValue = 0, stencilMask = 255;
  StencilAction stencilPass = StencilAction::Keep;

  bool operator==(const DrawState&) const = default;
};

// What a vertex has besides its position: in this order in memory, without gaps.
struct VertexFormat {
  enum : uint32_t {
    Normal = 1,  // 3 floats
    Color = 2,   // 4 bytes
    Uv = 4,      // 2 floats
    Uv2 = 8,     // 2 floats
    Bones = 16,  // 4 bytes of bone numbers, 4 bytes of weights
    Facet = 32,  // 4 floats
  };
};

struct Uniform {
  enum class Kind { Int, Float, Vec2, Vec3, Vec4, Mat4, Texture };
  std::string name;
  int32_t location = -1;
  Kind kind = Kind::Float;
  int32_t count = 1;
  int32_t unit = 0;  // of a texture
};

struct Program {
  uint32_t id = 0;
  std::vector<Uniform> uniforms;
  bool readsOutline = false;  // reads only the positions and the bones of vertices
};

// The only access to the graphics processor, and to the window if there is one. Without a window, everything
// is drawn all the same. No other code depends on the graphics library. Most code draws through Camera,
// Material and Mesh, and does not need this class.
class Graphics {
 public:
  struct Settings {
    int32_t width = 1280, height = 720;
    bool window = false;
    bool fullScreen = false;
    bool fitsScreen = false;  // the window's size depends on the screen's
    bool sharp = false;       // draw the world with all pixels, however slow the processor is
    std::string title;
    Image icon{};         // of the window
    int32_t samples = 4;  // for smooth edges; 0 for none
  };

  // Opens the device, once for the whole run. If there is none, this logs an error and returns false. All
  // classes of this folder also work without an open device; they just draw nothing.
  static bool Open(const Settings& settings);
  static void Close();
  static bool IsOpen();
  // Keeps the device, but frames draw no cameras until the next Open.
  static void Rest();
  static bool DrawsFrames();
  static void Flush();    // lets the device begin with what was drawn so far, while the game sleeps
  static void Present();  // shows the finished picture in the window

  static int32_t Width();  // of the picture, in pixels; 1280 x 720 without a device
  static int32_t Height();
  static void SetSize(int32_t width, int32_t height);  // of the window too
  // Draws the picture with that part of the window's width and height, and stretches it to the window.
  static void SetResolution(float part);
  // The world behind the widgets needs only that part of the picture's width and height.
  static float PartForWorld();
  static void SetSamples(int32_t samples);
  static void SetVerticalSync(int32_t pictures);  // refreshes of the screen for each frame; 0: no waiting
  static int32_t ScreenRate();                    // its refreshes per second; 0 if unknown

  static std::string Renderer();  // its name
  static std::string Vendor();
  static int32_t MemoryMegabytes();  // its own; 0 if it has none, or does not tell

  // --- textures: 0 is none. Pixels may be null; rows begin at the bottom.
  static uint32_t MakeTexture(PixelFormat format, int32_t width, int32_t height, const void* pixels,
                              bool mips = false);
  static uint32_t MakeCubeTexture(int32_t size, const std::array<const void*, 6>& faces);
  static void UpdateTexture(uint32_t texture, int32_t x, int32_t y, int32_t width, int32_t height,
                            const void* pixels, PixelFormat format = PixelFormat::Rgba8);
  static void SetSampling(uint32_t texture, TextureFilter filter, TextureWrap wrap, bool mips,
                          int32_t anisotropy = 1, int32_t droppedMips = 0);
  static void DeleteTexture(uint32_t texture);

  // --- vertices and the triangles between them
  static uint32_t MakeGeometry();
  static void FillGeometry(uint32_t geometry, uint32_t format, std::span<const std::byte> vertices,
                           std::span<const uint32_t> indices, bool changesOften);
  static void DeleteGeometry(uint32_t geometry);

  // --- programs. If one does not build, it is null, and `problem` has the compiler's message.
  static std::optional<Program> MakeProgram(const std::string& vertex, const std::string& fragment,
                                            std::string& problem);
  static void DeleteProgram(uint32_t program);
  static void UseProgram(uint32_t program);
  static void SetUniform(const Uniform& uniform, const float* values, int32_t count = 1);
  static void SetUniform(const Uniform& uniform, int32_t value);
  static void BindTexture(int32_t unit, uint32_t texture, bool cube = false);
  static void SetBlock(int32_t slot, std::span<const std::byte> values);  // one of the shared uniform blocks

  // --- targets: 0 is the picture itself
  static uint32_t MakeTarget(uint32_t colorTexture, uint32_t depthTexture);
  static void DeleteTarget(uint32_t target);
  static void SetTarget(uint32_t target, int32_t x, int32_t y, int32_t width, int32_t height);
  // Limits drawing to this part of the area that SetTarget has set; none removes the limit.
  static void SetWindow(const std::optional<Rect>& window);
  static void Clear(std::optional<Color> color, bool depth);  // within the target's part that was set
  static void CopyTarget(uint32_t from, uint32_t to, int32_t width, int32_t height, bool depthToo = false);
  // The current picture as a texture; 0 if it has several samples per pixel. What follows is drawn on another
  // picture with the same depths.
  static uint32_t TakePicture();
  // Copies the part of the target that was set last to another target of that size, and joins its samples.
  static void CopyDrawnOn(uint32_t to, bool depthToo);
  static Image Read(uint32_t target, int32_t x, int32_t y, int32_t width, int32_t height);

  // --- drawing
  static void SetState(const DrawState& state);
  static void Draw(uint32_t geometry, Topology topology, int32_t firstIndex, int32_t indexCount,
                   int32_t times = 1);
};
