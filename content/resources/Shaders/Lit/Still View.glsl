// Redraws the picture that a resting camera has kept of everything that stands still. There are two versions,
// one in the sun and one in the shade. The latter is used where a moving thing blocks the sun.
#pragma property _Shaded clear
#pragma cull None
#pragma depth Always
#pragma given SHADED _Shaded
uniform mat4 _ScreenToSun;
#pragma vertex
out vec4 AtNoDepth;
void main() {
  gl_Position = vec4(position, 1);
  AtNoDepth = _ScreenToSun * vec4(position.xy, 0, 1);
}
#pragma fragment
#pragma include Light
in vec4 AtNoDepth;
uniform sampler2D _MainTex;
uniform sampler2D _Depths;
uniform sampler2D _Shaded;
uniform sampler2D _StillSunDepths;
void main() {
  ivec2 here = ivec2(gl_FragCoord.xy);
  float depth = texelFetch(_Depths, here, 0).r;
  gl_FragDepth = depth;
  result = texelFetch(_MainTex, here, 0);
#ifdef SHADED
  vec4 seen = AtNoDepth + _ScreenToSun[2] * (depth * 2.0 - 1.0);
  seen.xyz = seen.xyz / seen.w * 0.5 + 0.5;
  vec2 place = seen.xy * vec2(textureSize(_SunDepths, 0));
  vec4 nearest = FourNearest(_SunDepths, place);
  vec4 arrive = max(step(seen.z, nearest), step(FourNearest(_StillSunDepths, place), nearest));
  result = mix(texelFetch(_Shaded, here, 0), result, Between(arrive, place));
#endif
}
