// Three colors from the horizon upwards, haze around the sun, and long flat clouds.
#pragma property _High #3B62A6
#pragma property _Middle #8FB0DC
#pragma property _Low #FFD7A6
#pragma property _Clouds 0.5
#pragma property _Sun #00000000
#pragma property _SunHeight 0.05
#pragma given SUNSET _Sun
// Drawn after everything solid, and only where nothing solid covers it.
#pragma queue 2400
#pragma tag RenderType Background
#pragma cull None
#pragma depth LessEqual Off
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
uniform vec4 _Sun;  // a disc that does not dazzle, lower than the sun that lights the scene
uniform float _SunHeight;
#pragma include Noise
float Clouds(vec2 place, float drift) {
  return Noise(place * vec2(1.1, 2.6) + drift) * 0.5 + Noise(place * vec2(2.7, 6.1) - drift) * 0.28 +
         Noise(place * vec2(6.3, 13.0) + drift * 2.0) * 0.15 + Noise(place * vec2(14.0, 27.0)) * 0.07;
}
void main() {
  vec3 way = normalize(LocalPosition);
  float height = way.y;
  vec3 color = mix(_Low.rgb, _Middle.rgb, smoothstep(-0.03, 0.13, height));
  color = mix(color, _High.rgb, smoothstep(0.07, 0.5, height));
#ifdef SUNSET
  vec2 west = normalize(SunDirection.xz);
  vec3 fromSun = way - normalize(vec3(west.x, _SunHeight, west.y));
  float far = dot(fromSun, fromSun);
  float glare = 1.0 / (1.0 + far * 7.0);
  color = mix(color, _Low.rgb, glare * 0.85);
  vec3 disc = mix(_Sun.rgb, _Low.rgb, smoothstep(0.03, -0.07, fromSun.y));  // it is redder near the horizon
  color = mix(color, disc, min(0.6 / (1.0 + far * 60.0) + smoothstep(0.0036, 0.0033, far), 1.0));
#else
  float sun = max(dot(way, SunDirection.xyz), 0.0);
  float glare = sun * sun * sun;
  color += SunColor.rgb * (glare * glare * sun * sun * 0.16 + pow(sun, 220.0) * 0.8);
#endif
  float drift = Time.x * 0.006;
  vec3 paint = mix(vec3(1.0, 0.89, 0.8), _Middle.rgb, 0.1) + SunColor.rgb * glare * 0.15;
  // No pixel shows clouds both above and below the horizon, so one sample is enough for both.
  const float parting = 0.045;
  vec2 place = height > parting ? way.xz / (height + 0.2) : way.xz / (max(-height, 0.0) + 0.09) * 0.6 + 7.0;
  float clouds = Clouds(place, drift);
  color = mix(color, paint, smoothstep(0.46, 0.74, clouds) * smoothstep(parting, 0.15, height) * _Clouds);
  // Below the horizon lies a sea of clouds, with soft tops that catch the light.
  float edge = 0.012 + (Noise(normalize(way.xz) * 7.0 + 40.0 + drift * 2.0) - 0.5) * 0.05;
  vec3 sea = mix(mix(_Middle.rgb, vec3(0.56, 0.5, 0.72), 0.6), paint, smoothstep(0.3, 0.72, clouds));
  sea = mix(sea, color, smoothstep(-0.22, 0.01, height) * 0.55);
  result = vec4(mix(color, sea, smoothstep(edge + 0.012, edge - 0.02, height)), 1);
}
