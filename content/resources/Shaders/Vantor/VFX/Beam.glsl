// A strip between two points, drawn up to _Length: a bright core in a colored band, pointed at both ends.
#pragma property _MainTex white
#pragma property _Color #FFFFFFFF
#pragma property _Length 1
#pragma property _Core 0.4
#pragma property _Shine 0.15
#pragma queue 3000
#pragma tag RenderType Transparent
#pragma blend One OneMinusSrcAlpha
#pragma cull None
#pragma depth LessEqual Off
#pragma given TEXTURED _MainTex
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform float _Length;
uniform float _Core;   // the part of the width that is nearly white
uniform float _Shine;  // 0 covers what is behind it, 1 only adds light to it
// How much of a pixel lies within the given part of the width.
float Within(float part, vec2 place, float pixel) {
  float ends = clamp(min(place.x * 14.0, (_Length - place.x) * 22.0), 0.0, 1.0);
  float wide = part * sqrt(ends) * (0.88 + 0.12 * sin(place.x * 26.0 - _Length * 30.0));
  return clamp((wide - abs(place.y * 2.0 - 1.0)) / max(pixel * 2.0, 0.001), 0.0, 1.0);
}
#pragma pass Band
#pragma fragment
void main() {
  vec4 paint = _Color * Tint;
#ifdef TEXTURED
  paint *= texture(_MainTex, Uv);
#endif
  paint.a *= Within(1.0, Uv, fwidth(Uv.y));
  result = vec4(paint.rgb * paint.a, paint.a * (1.0 - _Shine));
}
#pragma pass Core
#pragma fragment
void main() { result = vec4(1.0, 0.98, 0.92, 1.0) * _Color.a * _Color.a * Within(_Core, Uv, fwidth(Uv.y)); }
