// The land of a map, with painted shadows. A vertex stores how much sun reaches it (alpha of its color) and how
// much it glows (uv2.x). The ground has a picture instead, with the sun in its alpha.
#pragma property _MainTex white
#pragma property _Area 0 0 1 1
#pragma property _Flow 0
#pragma tag RenderType Land
#pragma given PAINTED _MainTex
#pragma given FLOWS _Flow
#pragma vertex
uniform vec4 _Area;  // the area that the picture covers
out float Haze;
void main() {
  Place();
  Uv = (position.xz - _Area.xy) / _Area.zw;
  float far = clamp((length(CameraPosition.xyz - WorldPosition) - FogRange.x) * FogRange.y, 0.0, 1.0);
  float deep = clamp((-position.y - 4.0) / 26.0, 0.0, 1.0);
  Haze = 1.0 - (1.0 - far * FogColor.a) * (1.0 - deep * 0.8);
}
#pragma fragment
#pragma include Light
#pragma include Noise
uniform sampler2D _MainTex;
in float Haze;
void main() {
  vec4 paint = vec4(1);
#ifdef PAINTED
  paint = textureLod(_MainTex, Uv, 0.0);
#endif
#ifdef FLOWS
  float falls = clamp(-1.1 - LocalPosition.y, 0.0, 0.1) * 10.0;
  vec2 place = mix(LocalPosition.xz * vec2(0.5, 1.5) + Time.x * vec2(0.1, 0.35),
                   vec2(LocalPosition.x * 2.2, LocalPosition.y * 0.2 + Time.x * 1.1), step(0.5, falls));
  paint = mix(paint, vec4(0.88, 0.92, 0.96, 1), falls);
  paint.rgb += smoothstep(0.68, 0.76, Noise(place)) * 0.13;
#endif
  vec3 leaning = Leaning;
  float sun = smoothstep(-0.2, 0.75, leaning.x) * Tint.a * paint.a;
  vec3 light = mix(AmbientGround.rgb, AmbientSky.rgb, leaning.y * 0.5 + 0.5) + SunColor.rgb * sun;
  paint.rgb *= Tint.rgb * Stroke * mix(light, vec3(1.7), Uv2.x);
  result = vec4(mix(Held(paint.rgb), FogColor.rgb, Haze), 1);
}
