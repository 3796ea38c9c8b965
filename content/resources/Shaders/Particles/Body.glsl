// A particle that is a mesh. It is lit like solid things, or glows by itself, and fades as a whole.
#pragma property _Shine 0
#pragma queue 2900
#pragma tag RenderType Transparent
#pragma blend SrcAlpha OneMinusSrcAlpha
#pragma fragment
#pragma include Light
uniform float _Shine;
void main() {
  if (Tint.a < 0.02) discard;
  vec3 paint = Tint.rgb * Stroke;
  result = vec4(mix(Fogged(Lit(paint, 1.0)), paint, max(_Shine, Uv2.x)), Tint.a);
}
