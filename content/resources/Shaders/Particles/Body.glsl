// A particle that is a mesh: lit like all that is carved, or shining by itself. It fades as a whole.
#pragma property _Shine 0
#pragma queue 2900
#pragma tag RenderType Transparent
#pragma blend SrcAlpha OneMinusSrcAlpha
#pragma fragment
#pragma include Light
uniform float _Shine;
void main() {
  if (Tint.a < 0.02) discard;
  vec3 n = WorldNormal / max(length(WorldNormal), 1e-20);
  result = vec4(mix(Fogged(Lit(Tint.rgb, n, 1.0)), Tint.rgb, max(_Shine, Uv2.x)), Tint.a);
}
