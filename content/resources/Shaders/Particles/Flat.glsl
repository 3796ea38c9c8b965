// A particle's picture with clean edges. uv2.x cuts out its middle, and uv2.y wipes it in or out.
#pragma property _MainTex white
#pragma property _Shine 0
#pragma queue 3000
#pragma tag RenderType Transparent
#pragma blend One OneMinusSrcAlpha
#pragma cull None
#pragma depth LessEqual Off
#pragma fragment
uniform sampler2D _MainTex;
uniform float _Shine;
void main() {
  vec4 paint = texture(_MainTex, Uv, -1.0) * Tint;  // sharper than usual, as most are seen at an angle
  float away = length(Uv * 2.0 - 1.0);
  paint.a *= Uv2.x > 0.0 ? clamp((away - Uv2.x) / fwidth(away) + 0.5, 0.0, 1.0) : 1.0;
  // It appears with a sharp front, and disappears with a soft tail.
  float front = clamp(((1.0 + Uv2.y) * 1.05 - Uv.x) * 20.0, 0.0, 1.0);
  float tail = clamp((Uv.x - Uv2.y * 1.25) * 4.0 + 1.0, 0.0, 1.0);
  paint.a *= front * tail;
  result = vec4(paint.rgb * paint.a, paint.a * (1.0 - _Shine));
}
