// Three colors from the horizon up, the sun's haze, and long flat clouds.
#pragma property _High #4E74A8
#pragma property _Middle #A9BEDA
#pragma property _Low #F6D9B4
#pragma property _Clouds 0.5
#pragma queue 1000
#pragma tag RenderType Background
#pragma cull None
#pragma depth Always Off
#pragma vertex
void main() {
  Place();
  gl_Position = (Projection * vec4(mat3(View) * position, 1)).xyww;
}
#pragma fragment
uniform vec4 _High;
uniform vec4 _Middle;
uniform vec4 _Low;
uniform float _Clouds;
float Chance(vec2 p) {
  vec3 q = fract(vec3(p.xyx) * 0.1031);
  q += dot(q, q.yzx + 33.33);
  return fract((q.x + q.y) * q.z);
}
float Noise(vec2 p) {
  vec2 i = floor(p), f = fract(p);
  f = f * f * (3.0 - 2.0 * f);
  return mix(mix(Chance(i), Chance(i + vec2(1, 0)), f.x), mix(Chance(i + vec2(0, 1)), Chance(i + vec2(1, 1)), f.x),
             f.y);
}
float Clouds(vec2 place, float drift) {
  return Noise(place * vec2(1.1, 2.6) + drift) * 0.5 + Noise(place * vec2(2.7, 6.1) - drift) * 0.28 +
         Noise(place * vec2(6.3, 13.0) + drift * 2.0) * 0.15 + Noise(place * vec2(14.0, 27.0)) * 0.07;
}
void main() {
  vec3 way = normalize(LocalPosition);
  float height = way.y;
  vec3 color = mix(_Low.rgb, _Middle.rgb, smoothstep(-0.05, 0.22, height));
  color = mix(color, _High.rgb, smoothstep(0.12, 0.75, height));
  float sun = max(dot(way, SunDirection.xyz), 0.0);
  color += SunColor.rgb * (pow(sun, 8.0) * 0.16 + pow(sun, 220.0) * 0.8);
  float drift = Time.x * 0.006;
  vec3 paint = mix(vec3(0.98, 0.93, 0.88), _Middle.rgb, 0.25) + SunColor.rgb * pow(sun, 3.0) * 0.15;
  float high = smoothstep(0.46, 0.74, Clouds(way.xz / (max(height, 0.0) + 0.2), drift));
  color = mix(color, paint, high * smoothstep(0.02, 0.16, height) * _Clouds);
  // Below lies a sea of clouds, with soft heads that catch the light.
  float deep = Clouds(way.xz / (max(-height, 0.0) + 0.09) * 0.6 + 7.0, drift);
  float edge = 0.012 + (Noise(normalize(way.xz) * 7.0 + 40.0 + drift * 2.0) - 0.5) * 0.05;
  vec3 sea = mix(mix(_Middle.rgb, _High.rgb, 0.25), paint, smoothstep(0.3, 0.72, deep));
  sea = mix(sea, color, smoothstep(-0.22, 0.01, height) * 0.55);
  result = vec4(mix(color, sea, smoothstep(edge + 0.012, edge - 0.02, height)), 1);
}
