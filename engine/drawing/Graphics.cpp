#include "engine/drawing/Graphics.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <cstdlib>

#include "engine/base/Log.h"

namespace {

struct Geometry {
  uint32_t array = 0, vertices = 0, indices = 0;
  uint32_t format = ~0u;
};

Graphics::Settings settings;  // its size is the window's
float resolution = 1;
float grown = 1;  // how much larger the window is on a large screen, if the processor draws
SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
bool resting = false;

// The picture: drawn here, with or without a window, and shown or read afterwards.
uint32_t screen = 0, screenColor = 0, screenDepth = 0;
uint32_t screenTexture = 0, spareTexture = 0;  // instead of screenColor, if there are no samples
uint32_t smooth = 0, smoothColor = 0;          // where samples are joined before reading

std::vector<Geometry> geometries;  // by number - 1
std::vector<uint32_t> freeGeometries;
std::array<uint32_t, 4> blocks{};

// What the device is set to right now.
DrawState state;
uint32_t drawnInto = 0;
Rect drawnOn;  // the part of that target that was set
uint32_t usedProgram = 0;
uint32_t boundArray = 0;
std::array<uint32_t, 16> boundTextures{};
int32_t activeUnit = 0;

struct FormatOf {
  GLint stored;
  GLenum order, type;
};

FormatOf Describe(PixelFormat format) {
  switch (format) {
    case PixelFormat::Rgba8:
      return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
    case PixelFormat::Rgb565:
      return {GL_RGB565, GL_RGB, GL_UNSIGNED_SHORT_5_6_5};
    case PixelFormat::R8:
      return {GL_R8, GL_RED, GL_UNSIGNED_BYTE};
    case PixelFormat::RHalf:
      return {GL_R16F, GL_RED, GL_HALF_FLOAT};
    case PixelFormat::RFloat:
      return {GL_R32F, GL_RED, GL_FLOAT};
    case PixelFormat::RInt:
      return {GL_R32I, GL_RED_INTEGER, GL_INT};
    case PixelFormat::RgHalf:
      return {GL_RG16F, GL_RG, GL_HALF_FLOAT};
    case PixelFormat::RgFloat:
      return {GL_RG32F, GL_RG, GL_FLOAT};
    case PixelFormat::RgInt:
      return {GL_RG32I, GL_RG_INTEGER, GL_INT};
    case PixelFormat::RgbaHalf:
      return {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT};
    case PixelFormat::DepthStencil:
      return {GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL, GL_UNSIGNED_INT_24_8};
  }
  return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
}

GLenum FactorOf(BlendFactor factor) {
  constexpr GLenum factors[] = {GL_ZERO,      GL_ONE,
                                GL_SRC_COLOR, GL_ONE_MINUS_SRC_COLOR,
                                GL_DST_COLOR, GL_ONE_MINUS_DST_COLOR,
                                GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA,
                                GL_DST_ALPHA, GL_ONE_MINUS_DST_ALPHA};
  return factors[static_cast<size_t>(factor)];
}

GLenum CompareOf(Compare compare) {
  return GL_NEVER + static_cast<GLenum>(compare);
}

GLenum ActionOf(StencilAction action) {
  constexpr GLenum actions[] = {GL_KEEP, GL_ZERO, GL_REPLACE, GL_INCR_WRAP, GL_DECR_WRAP, GL_INVERT};
  return actions[static_cast<size_t>(action)];
}

void Enable(GLenum what, bool on) {
  on ? glEnable(what) : glDisable(what);
}

void ApplyState(const DrawState& next, bool all) {
  if (all || next.source != state.source || next.target != state.target) {
    Enable(GL_BLEND, next.source != BlendFactor::One || next.target != BlendFactor::Zero);
    // Alpha adds up the coverage, so that a picture that was drawn into a texture can itself be blended.
    const BlendFactor alpha = next.source == BlendFactor::SrcAlpha ? BlendFactor::One : next.source;
    glBlendFuncSeparate(FactorOf(next.source), FactorOf(next.target), FactorOf(alpha), FactorOf(next.target));
  }
  if (all || next.depth != state.depth) glDepthFunc(CompareOf(next.depth));
  if (all || next.writeDepth != state.writeDepth) glDepthMask(next.writeDepth);
  if (all || next.cull != state.cull) {
    Enable(GL_CULL_FACE, next.cull != Cull::None);
    if (next.cull != Cull::None) glCullFace(next.cull == Cull::Front ? GL_FRONT : GL_BACK);
  }
  if (all || next.mirrored != state.mirrored) glFrontFace(next.mirrored ? GL_CCW : GL_CW);
  if (all || next.writeColor != state.writeColor) {
    glColorMask(next.writeColor, next.writeColor, next.writeColor, next.writeColor);
  }
  if (all || next.depthOffset != state.depthOffset) {
    Enable(GL_POLYGON_OFFSET_FILL, next.depthOffset != 0);
    glPolygonOffset(next.depthOffset, next.depthOffset);
  }
  if (all || next.stencil != state.stencil) Enable(GL_STENCIL_TEST, next.stencil);
  if (next.stencil) {
    glStencilFunc(CompareOf(next.stencilCompare), next.stencilValue, static_cast<GLuint>(next.stencilMask));
    glStencilMask(static_cast<GLuint>(next.stencilMask));
    glStencilOp(GL_KEEP, GL_KEEP, ActionOf(next.stencilPass));
  }
  state = next;
}

uint32_t MakeBuffer(GLenum format, int32_t samples) {
  uint32_t buffer = 0;
  glGenRenderbuffers(1, &buffer);
  glBindRenderbuffer(GL_RENDERBUFFER, buffer);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, Graphics::Width(), Graphics::Height());
  return buffer;
}

uint32_t MakeScreenTarget(uint32_t color, uint32_t depth) {
  uint32_t target = 0;
  glGenFramebuffers(1, &target);
  glBindFramebuffer(GL_FRAMEBUFFER, target);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, color);
  if (depth) {
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depth);
  }
  return target;
}

void DrawOnSpare() {
  std::swap(screenTexture, spareTexture);
  glBindFramebuffer(GL_FRAMEBUFFER, screen);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, screenTexture, 0);
}

void MakeScreen() {
  const uint32_t targets[] = {screen, smooth}, buffers[] = {screenColor, screenDepth, smoothColor};
  glDeleteFramebuffers(2, targets);
  glDeleteRenderbuffers(3, buffers);
  Graphics::DeleteTexture(screenTexture);
  Graphics::DeleteTexture(spareTexture);
  smooth = smoothColor = screenColor = screenTexture = spareTexture = 0;
  GLint most = 0;
  glGetIntegerv(GL_MAX_SAMPLES, &most);
  settings.samples = std::clamp(settings.samples, 0, most);
  // Eight samples of a 4K screen would take half a gigabyte, and nobody sees more than four there.
  const bool isLarge = Graphics::Width() * Graphics::Height() > 4000000;
  const int32_t samples = isLarge ? std::min(settings.samples, 4) : settings.samples;
  screenDepth = MakeBuffer(GL_DEPTH24_STENCIL8, samples);
  if (samples > 0) screenColor = MakeBuffer(GL_RGBA8, samples);
  screen = MakeScreenTarget(screenColor, screenDepth);
  if (settings.samples == 0) {
    for (uint32_t* texture : {&screenTexture, &spareTexture})
      *texture = Graphics::MakeTexture(PixelFormat::Rgba8, Graphics::Width(), Graphics::Height(), nullptr);
    DrawOnSpare();
  } else {
    smoothColor = MakeBuffer(GL_RGBA8, 0);
    smooth = MakeScreenTarget(smoothColor, 0);
  }
  Graphics::SetTarget(0, 0, 0, Graphics::Width(), Graphics::Height());
  Graphics::Clear(Color{0, 0, 0, 1}, true);
}

struct Whole {
  uint32_t target;
  int32_t width, height;
  int32_t x = 0, y = 0;
};

void Blit(const Whole& from, const Whole& to, GLbitfield what = GL_COLOR_BUFFER_BIT) {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, from.target);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.target);
  glDisable(GL_SCISSOR_TEST);
  const bool stretches = from.width != to.width || from.height != to.height;
  glBlitFramebuffer(from.x, from.y, from.x + from.width, from.y + from.height, 0, 0, to.width, to.height,
                    what, stretches ? GL_LINEAR : GL_NEAREST);
  glEnable(GL_SCISSOR_TEST);
}

// The picture in a form that can be read, with its samples joined.
uint32_t ReadableScreen() {
  if (!smooth) return screen;
  Blit({screen, Graphics::Width(), Graphics::Height()}, {smooth, Graphics::Width(), Graphics::Height()});
  return smooth;
}

// Without a display, SDL still finds a driver, but nobody can see what that draws.
bool HasScreen() {
  const std::string_view driver = SDL_GetCurrentVideoDriver();
  return driver != "offscreen" && driver != "dummy" && driver != "evdev";
}

void ShowIcon() {
  const Image& icon = settings.icon;
  const int row = 4 * icon.width;
  std::vector<uint8_t> bytes;  // the icon's top row comes first here
  for (auto end = icon.bytes.end(); end != icon.bytes.begin(); end -= row)
    bytes.insert(bytes.end(), end - row, end);
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(bytes.data(), icon.width, icon.height, 32, row,
                                                            SDL_PIXELFORMAT_RGBA32);
  SDL_SetWindowIcon(window, surface);
  SDL_FreeSurface(surface);
}

// The usual window would be tiny on a large screen, and too large for a small one. So it takes between two
// thirds and eight ninths of the screen.
void FitScreen() {
  SDL_Rect screen;
  if (!std::exchange(settings.fitsScreen, false) || SDL_GetDisplayBounds(0, &screen) != 0) return;
  const auto times = [&screen](float width, float height) {
    return std::min(static_cast<float>(screen.w) / width, static_cast<float>(screen.h) / height);
  };
  const float size = std::clamp(1.0f, times(1920, 1080), times(1440, 810));
  settings.width = RoundToInt(size * static_cast<float>(settings.width));
  settings.height = RoundToInt(size * static_cast<float>(settings.height));
  grown = std::max(size, 1.0f);
}

bool OpenWindow() {
  if (!settings.window) {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  } else if (std::getenv("DISPLAY")) {
    // SDL 2 on top of SDL 3 prefers Wayland. There it does not notice when the window is minimized, and the
    // window may have no title bar.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,wayland,offscreen");
  }
  SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1");  // the system shows what is composed
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
  if (settings.window && !HasScreen()) {
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    SDL_SetError("there is no display for a window");
    return false;
  }
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
  // Keeps the driver loaded until the program has ended, because some drivers cannot be unloaded safely.
  if (SDL_GL_LoadLibrary(nullptr) != 0) return false;
  FitScreen();
  uint32_t flags = SDL_WINDOW_OPENGL;
  if (settings.window) flags |= SDL_WINDOW_RESIZABLE;
  if (settings.fullScreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
  window = SDL_CreateWindow(settings.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                            settings.width, settings.height, flags);
  if (!window) return false;
  if (settings.icon.width > 0) ShowIcon();
  context = SDL_GL_CreateContext(window);
  return context != nullptr;
}

// Old cards, small boards and some virtual machines support too little. There the processor draws, as on
// machines without a card. Some remote desktops have no GLX, but EGL works there.
bool OpenWithoutCard() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return false;
  const std::string problem = SDL_GetError();
  if (!window) SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
  Log::Warning("This graphics card does not offer OpenGL 3.3, so the processor draws: " + problem);
  SDL_DestroyWindow(std::exchange(window, nullptr));
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
  setenv("LIBGL_ALWAYS_SOFTWARE", "1", 1);
  return OpenWindow();
}

void ForgetBindings() {
  usedProgram = boundArray = 0;
  boundTextures = {};
  activeUnit = 0;
  glActiveTexture(GL_TEXTURE0);
}

// The usual window's size as a part of the present one's. When the processor draws, those pixels are enough.
float UsualPart() {
  static const Graphics::Settings usual;
  return std::max(static_cast<float>(usual.width) / static_cast<float>(settings.width),
                  static_cast<float>(usual.height) / static_cast<float>(settings.height));
}

// An enlarged window stretches its picture, and is as sharp as any other once it is made smaller.
float PartDrawn() {
  return resolution * std::clamp(UsualPart(), 1 / grown, 1.0f);
}

bool ProcessorDraws() {
  static const bool draws = Graphics::Renderer().starts_with("llvmpipe");
  return draws;
}

// The software renderer places triangles on this thread. Its other threads fill them, but only after they are
// handed over. If some are handed over early, they are filled while the rest is being placed.
void HandOverEarly(int64_t comingTriangles) {
  constexpr int64_t enough = 12000;
  static int64_t waiting = 0;
  if (ProcessorDraws() && waiting > enough) {
    glFlush();
    waiting = 0;
  }
  waiting += comingTriangles;
}

// Uses the last unit, because a material may be binding its textures to the first ones.
void BindForChange(uint32_t texture) {
  constexpr int32_t unit = boundTextures.size() - 1;
  Graphics::BindTexture(unit, 0);
  Graphics::BindTexture(unit, texture);
}

}  // namespace

bool Graphics::Open(const Settings& wanted) {
  resting = false;
  if (context) return true;
  settings = wanted;
  if (!OpenWindow() && !OpenWithoutCard()) {
    Log::Error("There is nothing to draw with: " + std::string(SDL_GetError()));
    if (window) SDL_DestroyWindow(std::exchange(window, nullptr));
    return false;
  }
  if (settings.window) SDL_GL_GetDrawableSize(window, &settings.width, &settings.height);
  if (!ProcessorDraws()) grown = 1;
  // Closes the device before the driver shuts down, and before remaining objects free their textures.
  static const int atEnd = std::atexit([] {
    // An open window disappears with the program. Do not close it here: the program may be ending because its
    // display is gone, and then closing the window would wait forever.
    if (settings.window) context = nullptr;
    Close();
  });
  static_cast<void>(atEnd);
  ForgetBindings();
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_SCISSOR_TEST);
  glEnable(GL_TEXTURE_CUBE_MAP_SEAMLESS);
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glVertexAttrib3f(1, 0, 0, -1);  // for geometry without normals, colors or facets
  glVertexAttrib4f(2, 1, 1, 1, 1);
  glVertexAttrib4f(7, 0, 0, 0, 1);
  glGenBuffers(blocks.size(), blocks.data());
  ApplyState({}, true);
  MakeScreen();
  return true;
}

void Graphics::Close() {
  if (!context) return;
  SDL_GL_DeleteContext(std::exchange(context, nullptr));
  SDL_DestroyWindow(std::exchange(window, nullptr));
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
  geometries.clear();
  freeGeometries.clear();
  screen = smooth = screenColor = screenDepth = smoothColor = screenTexture = spareTexture = 0;
}

bool Graphics::IsOpen() {
  return context != nullptr;
}

void Graphics::Rest() {
  resting = true;
}

bool Graphics::DrawsFrames() {
  return context && !resting;
}

void Graphics::Flush() {
  if (context) glFlush();
}

void Graphics::Present() {
  if (!context || !settings.window) return;
  Blit({ReadableScreen(), Width(), Height()}, {0, settings.width, settings.height});
  SDL_GL_SwapWindow(window);
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(window, &width, &height);
  if (width > 0 && height > 0 && (width != settings.width || height != settings.height)) {
    settings.width = width;
    settings.height = height;
    MakeScreen();
  }
}

int32_t Graphics::Width() {
  return std::max(1, TruncateToInt(static_cast<float>(settings.width) * PartDrawn()));
}
int32_t Graphics::Height() {
  return std::max(1, TruncateToInt(static_cast<float>(settings.height) * PartDrawn()));
}

void Graphics::SetSize(int32_t width, int32_t height) {
  if (width <= 0 || height <= 0 || (width == settings.width && height == settings.height)) return;
  settings.width = width;
  settings.height = height;
  if (!context) return;
  if (settings.window) SDL_SetWindowSize(window, width, height);
  MakeScreen();
}

void Graphics::SetResolution(float part) {
  if (std::exchange(resolution, part) != part && context) MakeScreen();
}

float Graphics::PartForWorld() {
  constexpr float worthwhile = 0.8f;  // because stretching has a cost, too
  const float part = resolution * UsualPart() / PartDrawn();
  return part < worthwhile && context && !settings.sharp && ProcessorDraws() ? part : 1;
}

void Graphics::SetSamples(int32_t samples) {
  if (samples == settings.samples) return;
  settings.samples = samples;
  if (context) MakeScreen();
}

void Graphics::SetVerticalSync(int32_t pictures) {
  if (context) SDL_GL_SetSwapInterval(pictures);
}

int32_t Graphics::ScreenRate() {
  SDL_DisplayMode mode{};
  const bool isKnown = window && SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window), &mode) == 0;
  return isKnown ? mode.refresh_rate : 0;
}

std::string Graphics::Renderer() {
  return context ? reinterpret_cast<const char*>(glGetString(GL_RENDERER)) : "";
}
std::string Graphics::Vendor() {
  return context ? reinterpret_cast<const char*>(glGetString(GL_VENDOR)) : "";
}
int32_t Graphics::MemoryMegabytes() {
  GLint kilobytes = 0;
  if (context && !ProcessorDraws() && epoxy_has_gl_extension("GL_NVX_gpu_memory_info"))
    glGetIntegerv(GL_GPU_MEMORY_INFO_DEDICATED_VIDMEM_NVX, &kilobytes);
  return kilobytes / 1024;
}

// --- textures

uint32_t Graphics::MakeTexture(PixelFormat format, int32_t width, int32_t height, const void* pixels,
                               bool mips) {
  if (!context) return 0;
  uint32_t texture = 0;
  glGenTextures(1, &texture);
  BindForChange(texture);
  const FormatOf known = Describe(format);
  glTexImage2D(GL_TEXTURE_2D, 0, known.stored, width, height, 0, known.order, known.type, pixels);
  if (mips) glGenerateMipmap(GL_TEXTURE_2D);
  const bool whole = format == PixelFormat::RInt || format == PixelFormat::RgInt;
  SetSampling(texture, whole ? TextureFilter::Point : TextureFilter::Linear, TextureWrap::Clamp, mips);
  return texture;
}

uint32_t Graphics::MakeCubeTexture(int32_t size, const std::array<const void*, 6>& faces) {
  if (!context) return 0;
  uint32_t texture = 0;
  glGenTextures(1, &texture);
  glActiveTexture(GL_TEXTURE0 + boundTextures.size());
  glBindTexture(GL_TEXTURE_CUBE_MAP, texture);
  for (uint32_t face = 0; face < 6; ++face) {
    glTexImage2D(GL_TEXTURE_CUBE_MAP_POSITIVE_X + face, 0, GL_RGBA8, size, size, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 faces[face]);
  }
  glTexParameteri(GL_TEXTURE_CUBE_MAP, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_CUBE_MAP, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_CUBE_MAP, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  glActiveTexture(GL_TEXTURE0 + activeUnit);
  return texture;
}

void Graphics::UpdateTexture(uint32_t texture, int32_t x, int32_t y, int32_t width, int32_t height,
                             const void* pixels, PixelFormat format) {
  if (!texture || !context) return;
  BindForChange(texture);
  const FormatOf known = Describe(format);
  glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, known.order, known.type, pixels);
}

void Graphics::SetSampling(uint32_t texture, TextureFilter filter, TextureWrap wrap, bool mips,
                           int32_t anisotropy, int32_t droppedMips) {
  if (!texture || !context) return;
  BindForChange(texture);
  const bool point = filter == TextureFilter::Point;
  GLint shrunk = point ? GL_NEAREST : GL_LINEAR;
  if (mips) {
    shrunk = point                                ? GL_NEAREST_MIPMAP_NEAREST
             : filter == TextureFilter::Trilinear ? GL_LINEAR_MIPMAP_LINEAR
                                                  : GL_LINEAR_MIPMAP_NEAREST;
  }
  const GLint edge = wrap == TextureWrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, shrunk);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, point ? GL_NEAREST : GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
  if (mips) glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_LOD, droppedMips);
  static const bool hasAnisotropy = epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic");
  if (hasAnisotropy) glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT, std::max(anisotropy, 1));
}

void Graphics::DeleteTexture(uint32_t texture) {
  if (!texture || !context) return;
  std::ranges::replace(boundTextures, texture, 0u);
  glDeleteTextures(1, &texture);
}

void Graphics::BindTexture(int32_t unit, uint32_t texture, bool cube) {
  uint32_t& bound = boundTextures.at(unit);
  if (bound == texture && texture) return;
  if (activeUnit != unit) glActiveTexture(GL_TEXTURE0 + unit);
  activeUnit = unit;
  glBindTexture(cube ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D, texture);
  bound = texture;
}

// --- geometry

uint32_t Graphics::MakeGeometry() {
  if (!context) return 0;
  uint32_t number = 0;
  if (freeGeometries.empty()) {
    geometries.emplace_back();
    number = static_cast<uint32_t>(geometries.size());
  } else {
    number = freeGeometries.back();
    freeGeometries.pop_back();
  }
  Geometry& made = geometries[number - 1];
  made = {};
  glGenVertexArrays(1, &made.array);
  uint32_t buffers[2];
  glGenBuffers(2, buffers);
  made.vertices = buffers[0];
  made.indices = buffers[1];
  return number;
}

void Graphics::FillGeometry(uint32_t number, uint32_t format, std::span<const std::byte> vertices,
                            std::span<const uint32_t> indices, bool changesOften) {
  if (!number || !context) return;
  Geometry& geometry = geometries[number - 1];
  glBindVertexArray(boundArray = geometry.array);
  glBindBuffer(GL_ARRAY_BUFFER, geometry.vertices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, geometry.indices);
  const GLenum use = changesOften ? GL_DYNAMIC_DRAW : GL_STATIC_DRAW;
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size()), vertices.data(), use);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size_bytes()), indices.data(), use);
  if (geometry.format == format) return;
  geometry.format = format;

  struct Part {
    uint32_t flag;
    int32_t size;
    GLenum type;
    bool normalized;
    int32_t bytes;
  };
  constexpr Part parts[] = {
      {0, 3, GL_FLOAT, false, 12},
      {VertexFormat::Normal, 3, GL_FLOAT, false, 12},
      {VertexFormat::Color, 4, GL_UNSIGNED_BYTE, true, 4},
      {VertexFormat::Uv, 2, GL_FLOAT, false, 8},
      {VertexFormat::Uv2, 2, GL_FLOAT, false, 8},
      {VertexFormat::Bones, 4, GL_UNSIGNED_BYTE, false, 4},
      {VertexFormat::Bones, 4, GL_UNSIGNED_BYTE, true, 4},
      {VertexFormat::Facet, 4, GL_FLOAT, false, 16},
  };
  const auto has = [&](const Part& part) { return !part.flag || (format & part.flag); };
  int32_t stride = 0;
  for (const Part& part : parts) stride += has(part) ? part.bytes : 0;
  uintptr_t offset = 0;
  for (uint32_t i = 0; i < std::size(parts); ++i) {
    const Part& part = parts[i];
    if (!has(part)) {
      glDisableVertexAttribArray(i);
      continue;
    }
    glEnableVertexAttribArray(i);
    glVertexAttribPointer(i, part.size, part.type, part.normalized, stride,
                          reinterpret_cast<const void*>(offset));
    offset += part.bytes;
  }
}

void Graphics::DeleteGeometry(uint32_t number) {
  if (!number || !context) return;
  Geometry& geometry = geometries[number - 1];
  if (boundArray == geometry.array) boundArray = 0;
  const uint32_t buffers[] = {geometry.vertices, geometry.indices};
  glDeleteVertexArrays(1, &geometry.array);
  glDeleteBuffers(2, buffers);
  geometry = {};
  freeGeometries.push_back(number);
}

// --- programs

namespace {

uint32_t Compile(GLenum stage, const std::string& source, std::string& problem) {
  const uint32_t shader = glCreateShader(stage);
  const char* text = source.c_str();
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint built = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &built);
  if (built) return shader;
  char words[2048] = {};
  glGetShaderInfoLog(shader, sizeof words, nullptr, words);
  problem = words;
  glDeleteShader(shader);
  return 0;
}

std::vector<Uniform> UniformsOf(uint32_t program) {
  std::vector<Uniform> uniforms;
  GLint count = 0;
  int32_t unit = 0;
  glGetProgramiv(program, GL_ACTIVE_UNIFORMS, &count);
  for (GLint i = 0; i < count; ++i) {
    char name[256];
    GLenum type = 0;
    Uniform uniform;
    glGetActiveUniform(program, i, sizeof name, nullptr, &uniform.count, &type, name);
    uniform.location = glGetUniformLocation(program, name);
    if (uniform.location < 0) continue;  // it is in a block
    uniform.name = name;
    if (uniform.name.ends_with("[0]")) uniform.name.resize(uniform.name.size() - 3);
    switch (type) {
      case GL_FLOAT:
        uniform.kind = Uniform::Kind::Float;
        break;
      case GL_FLOAT_VEC2:
        uniform.kind = Uniform::Kind::Vec2;
        break;
      case GL_FLOAT_VEC3:
        uniform.kind = Uniform::Kind::Vec3;
        break;
      case GL_FLOAT_VEC4:
        uniform.kind = Uniform::Kind::Vec4;
        break;
      case GL_FLOAT_MAT4:
        uniform.kind = Uniform::Kind::Mat4;
        break;
      case GL_INT:
      case GL_BOOL:
        uniform.kind = Uniform::Kind::Int;
        break;
      default:
        uniform.kind = Uniform::Kind::Texture;
        uniform.unit = unit++;
        glUniform1i(uniform.location, uniform.unit);
    }
    uniforms.push_back(std::move(uniform));
  }
  return uniforms;
}

}  // namespace

std::optional<Program> Graphics::MakeProgram(const std::string& vertex, const std::string& fragment,
                                             std::string& problem) {
  if (!context) return std::nullopt;
  const uint32_t first = Compile(GL_VERTEX_SHADER, vertex, problem);
  if (!first) return std::nullopt;
  const uint32_t second = Compile(GL_FRAGMENT_SHADER, fragment, problem);
  if (!second) {
    glDeleteShader(first);
    return std::nullopt;
  }
  Program program;
  program.id = glCreateProgram();
  glAttachShader(program.id, first);
  glAttachShader(program.id, second);
  constexpr const char* inputs[] = {"position", "normal", "color", "uv", "uv2", "bones", "weights", "facet"};
  for (uint32_t i = 0; i < std::size(inputs); ++i) glBindAttribLocation(program.id, i, inputs[i]);
  glLinkProgram(program.id);
  glDeleteShader(first);
  glDeleteShader(second);
  GLint built = 0;
  glGetProgramiv(program.id, GL_LINK_STATUS, &built);
  if (!built) {
    char words[2048] = {};
    glGetProgramInfoLog(program.id, sizeof words, nullptr, words);
    problem = words;
    glDeleteProgram(program.id);
    return std::nullopt;
  }
  constexpr const char* shared[] = {"CameraBlock", "LightBlock", "PlaceBlock"};
  for (uint32_t i = 0; i < std::size(shared); ++i) {
    const GLuint block = glGetUniformBlockIndex(program.id, shared[i]);
    if (block != GL_INVALID_INDEX) glUniformBlockBinding(program.id, block, i);
  }
  program.readsOutline =
      std::ranges::none_of(std::array{"normal", "color", "uv", "uv2", "facet"},
                           [&](const char* input) { return glGetAttribLocation(program.id, input) >= 0; });
  UseProgram(program.id);
  program.uniforms = UniformsOf(program.id);
  return program;
}

void Graphics::DeleteProgram(uint32_t program) {
  if (!program || !context) return;
  if (usedProgram == program) UseProgram(0);
  glDeleteProgram(program);
}

void Graphics::UseProgram(uint32_t program) {
  if (usedProgram == program) return;
  glUseProgram(program);
  usedProgram = program;
}

void Graphics::SetUniform(const Uniform& uniform, const float* values, int32_t count) {
  count = std::min(count, uniform.count);
  switch (uniform.kind) {
    case Uniform::Kind::Float:
      return glUniform1fv(uniform.location, count, values);
    case Uniform::Kind::Vec2:
      return glUniform2fv(uniform.location, count, values);
    case Uniform::Kind::Vec3:
      return glUniform3fv(uniform.location, count, values);
    case Uniform::Kind::Vec4:
      return glUniform4fv(uniform.location, count, values);
    case Uniform::Kind::Mat4:
      return glUniformMatrix4fv(uniform.location, count, false, values);
    case Uniform::Kind::Int:
    case Uniform::Kind::Texture:
      return glUniform1i(uniform.location, static_cast<int>(*values));
  }
}

void Graphics::SetUniform(const Uniform& uniform, int32_t value) {
  glUniform1i(uniform.location, value);
}

void Graphics::SetBlock(int32_t slot, std::span<const std::byte> values) {
  glBindBufferBase(GL_UNIFORM_BUFFER, slot, blocks.at(slot));
  glBufferData(GL_UNIFORM_BUFFER, static_cast<GLsizeiptr>(values.size()), values.data(), GL_DYNAMIC_DRAW);
}

// --- targets

uint32_t Graphics::MakeTarget(uint32_t colorTexture, uint32_t depthTexture) {
  if (!context) return 0;
  uint32_t target = 0;
  glGenFramebuffers(1, &target);
  glBindFramebuffer(GL_FRAMEBUFFER, target);
  if (colorTexture) {
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, colorTexture, 0);
  } else {
    glDrawBuffer(GL_NONE);
    glReadBuffer(GL_NONE);
  }
  if (depthTexture) {
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_TEXTURE_2D, depthTexture, 0);
  }
  return target;
}

void Graphics::DeleteTarget(uint32_t target) {
  if (target && context) glDeleteFramebuffers(1, &target);
}

void Graphics::SetTarget(uint32_t target, int32_t x, int32_t y, int32_t width, int32_t height) {
  if (!context) return;
  drawnInto = target ? target : screen;
  glBindFramebuffer(GL_FRAMEBUFFER, drawnInto);
  glViewport(x, y, width, height);
  glScissor(x, y, width, height);
  drawnOn = {static_cast<float>(x), static_cast<float>(y), static_cast<float>(width),
             static_cast<float>(height)};
}

void Graphics::SetWindow(const std::optional<Rect>& window) {
  if (!context) return;
  Rect part = drawnOn;
  if (window) {
    part.x += std::max(0.0f, window->x);
    part.y += std::max(0.0f, window->y);
    part.w = std::max(0.0f, std::min(drawnOn.w, window->x + window->w) - std::max(0.0f, window->x));
    part.h = std::max(0.0f, std::min(drawnOn.h, window->y + window->h) - std::max(0.0f, window->y));
  }
  glScissor(RoundToInt(part.x), RoundToInt(part.y), RoundToInt(part.w), RoundToInt(part.h));
}

void Graphics::Clear(std::optional<Color> color, bool depth) {
  if (!context) return;
  DrawState all = state;
  all.writeColor = all.writeDepth = true;
  ApplyState(all, false);
  glStencilMask(255);
  if (color) glClearColor(color->r, color->g, color->b, color->a);
  glClear((color ? GL_COLOR_BUFFER_BIT : 0u) | (depth ? GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT : 0u));
}

void Graphics::CopyTarget(uint32_t from, uint32_t to, int32_t width, int32_t height, bool depthToo) {
  if (!context) return;
  Blit({from ? from : ReadableScreen(), width, height}, {to ? to : screen, width, height},
       GL_COLOR_BUFFER_BIT | (depthToo ? GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT : 0u));
}

uint32_t Graphics::TakePicture() {
  if (!context || !screenTexture) return 0;
  DrawOnSpare();
  return spareTexture;
}

void Graphics::CopyDrawnOn(uint32_t to, bool depthToo) {
  if (!context) return;
  const int32_t width = RoundToInt(drawnOn.w), height = RoundToInt(drawnOn.h);
  Blit({drawnInto, width, height, RoundToInt(drawnOn.x), RoundToInt(drawnOn.y)}, {to, width, height},
       GL_COLOR_BUFFER_BIT | (depthToo ? GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT : 0u));
}

Image Graphics::Read(uint32_t target, int32_t x, int32_t y, int32_t width, int32_t height) {
  Image image(width, height);
  if (!context) return image;
  glBindFramebuffer(GL_READ_FRAMEBUFFER, target ? target : ReadableScreen());
  glReadPixels(x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, image.bytes.data());
  return image;
}

// --- drawing

void Graphics::SetState(const DrawState& next) {
  if (next != state) ApplyState(next, false);
}

void Graphics::Draw(uint32_t number, Topology topology, int32_t firstIndex, int32_t indexCount,
                    int32_t times) {
  if (!number || !context || indexCount <= 0) return;
  constexpr GLenum kinds[] = {GL_TRIANGLES, GL_LINES, GL_LINE_STRIP};
  const GLenum kind = kinds[static_cast<size_t>(topology)];
  const Geometry& geometry = geometries[number - 1];
  if (boundArray != geometry.array) glBindVertexArray(boundArray = geometry.array);
  const auto* first = reinterpret_cast<const void*>(static_cast<uintptr_t>(firstIndex) * sizeof(uint32_t));
  HandOverEarly(int64_t{indexCount} * times / 3);
  if (times == 1) return glDrawElements(kind, indexCount, GL_UNSIGNED_INT, first);
  glDrawElementsInstanced(kind, indexCount, GL_UNSIGNED_INT, first, times);
}
