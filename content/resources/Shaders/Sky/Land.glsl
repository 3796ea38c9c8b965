// The sky over the land: three colors, a low sun, long clouds, two mountain ranges, and fog below them. The
// horizon is a little low, so that a camera looking down on a battle still sees the sky.
#pragma property _High #3B62A6
#pragma property _Middle #8FB0DC
#pragma property _Low #FFD7A6
#pragma property _Cloud #FFE3CCA0
#pragma property _Range #8F8CBC
#pragma property _Peaks 0.07
#pragma property _Sun #FFF4D4
#pragma property _SunHeight 0.14
#pragma property _Night #00000000
#pragma given NIGHT _Night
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
uniform vec4 _Cloud;
uniform vec4 _Range;
uniform float _Peaks;
uniform vec4 _Sun;
uniform float _SunHeight;
uniform vec4 _Night;  // with stars, on the side away from the sun
#pragma include Noise
const float dip = 0.055;

// Adds a range with this many peaks and saddles around the horizon. Slopes are lit by their direction.
vec3 WithRange(vec3 sky, vec3 rock, float around, float height, float count, float tallest) {
  float along = around * count, first = floor(along), isPeak = mod(first, 2.0);
  float from = Chance(vec2(first, count)) * 0.55 + isPeak * 0.45;
  float to = Chance(vec2(mod(first + 1.0, count), count)) * 0.55 + (1.0 - isPeak) * 0.45;
  float below = mix(from, to, along - first) * tallest - height;
  float flank = mod(floor(along - below * 7.0), 2.0);
  vec3 color = mix(rock, sky, 0.2 * (1.0 - flank));
  color = mix(FogColor.rgb, color, smoothstep(-0.012, tallest * 0.7, height));
  return mix(sky, color, smoothstep(0.0, 0.0012, below));
}

void main() {
  vec3 way = normalize(LocalPosition);
  float height = way.y + dip;
  vec3 color = mix(_Low.rgb, _Middle.rgb, smoothstep(0.01, 0.15, height));
  color = mix(color, _High.rgb, smoothstep(0.09, 0.55, height));
  vec2 west = normalize(SunDirection.xz);
  vec3 fromSun = way - normalize(vec3(west.x, _SunHeight - dip, west.y));
  float far = dot(fromSun, fromSun);
  vec3 cloud = _Cloud.rgb, rock = _Range.rgb;
#ifdef NIGHT
  float night = smoothstep(1.4, 4.0, far + height * 6.0) * _Night.a;
  color = mix(color, _Night.rgb, night);
  cloud = mix(cloud, _Night.rgb * 1.7, night);
  vec2 field = way.xz / (1.0 + abs(way.y)) * 46.0;
  float star = Chance(floor(field));
  float spot = length(fract(field) - 0.2 - 0.6 * fract(star * vec2(37.0, 91.0)));
  color += night * night * smoothstep(0.03 + 0.05 * star, 0.015, spot) * star * (0.75 + 0.25 * sin(Time.x * 2.0 + star * 80.0));
#endif
  float glare = _Sun.a / (1.0 + far * 9.0);
  color = mix(color, _Low.rgb, glare * 0.9);
  vec2 place = way.xz / (abs(height) + 0.07) + Time.x * 0.02;
  float clouds = Noise(place * 1.3) * 0.62 + Noise(place * 3.7) * 0.26 + Noise(place * 9.1) * 0.12;
  // Thin edges catch the light, and thick middles shade themselves.
  cloud = mix(cloud + glare * 0.15, mix(cloud, color, 0.4), smoothstep(0.64, 0.85, clouds));
  color = mix(color, cloud, smoothstep(0.55, 0.66, clouds) * smoothstep(0.03, 0.12, height) * _Cloud.a);
  color = mix(color, _Sun.rgb, _Sun.a * min(0.6 / (1.0 + far * 160.0) + smoothstep(0.0019, 0.0016, far), 1.0));
  float around = atan(-way.x, -way.z) / 6.2832 + 0.5;
  color = WithRange(color, mix(rock, color, 0.35), around, height, 62.0, _Peaks);
  result = vec4(WithRange(color, rock, around, height, 94.0, _Peaks * 0.55), 1);
}
