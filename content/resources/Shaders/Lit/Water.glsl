// A slow river with glints and drifting mist: dark from above, but it reflects the sky at a low angle.
#pragma property _Deep #1F4A58
#pragma property _Mirrored #9CC4C8
#pragma property _Glint #FFE9C0
#pragma queue 2100
#pragma tag RenderType Water
#pragma fragment
#pragma include Light
#pragma include Noise
uniform vec4 _Deep;
uniform vec4 _Mirrored;
uniform vec4 _Glint;
void main() {
  vec2 place = WorldPosition.xz;
  float swell = Noise(place * vec2(0.16, 0.3) + Time.x * vec2(0.07, 0.03));
  float ripple = Noise(place * vec2(1.1, 2.4) + swell * 2.5 + Time.x * vec2(0.1, 0.5));
  float steep = ToEye(WorldPosition).y;
  vec3 color = mix(_Deep.rgb, _Mirrored.rgb, smoothstep(0.42, -0.04, steep + (ripple - 0.5) * 0.09 + (swell - 0.5) * 0.16));
  float sun = Sunlit();
  color = mix(color * (0.78 + 0.22 * sun), _Glint.rgb, smoothstep(0.78, 0.98, ripple) * swell * sun * _Glint.a);
  // Computed per pixel, because the vertices are too far apart to interpolate the fog.
  result = vec4(mix(Held(color), FogColor.rgb, FogAt(WorldPosition)), 1);
}
