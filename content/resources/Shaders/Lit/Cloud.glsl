// Clouds are carved like everything else, but light passes through them, and their edges fade into the air.
#pragma property _Lit #FFCDA0
#pragma property _Shade #9C92C4
#pragma queue 2100
#pragma tag RenderType Cloud
#pragma fragment
#pragma include Light
uniform vec4 _Lit;
uniform vec4 _Shade;
void main() {
  vec3 leaning = Leaning;
  float bright = smoothstep(-0.1, 1.0, leaning.x * 0.75 + leaning.y * 0.25);
  bright *= smoothstep(-0.6, 0.7, LocalPosition.y);
  float aside = 1.0 - clamp(leaning.z, 0.0, 1.0);
  result = vec4(Fogged(mix(_Shade.rgb, _Lit.rgb * 1.2, min(bright + aside * aside * 0.2, 1.0))), 1);
}
