// A strip between two points, as far along as _Length says: a bright core in a colored band, pointed at both ends.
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
uniform float _Core;   // the part of its width that is nearly white
uniform float _Shine;  // from 0, which covers what is behind it, to 1, which adds its light
// How much of a pixel lies within that part of the width.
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
