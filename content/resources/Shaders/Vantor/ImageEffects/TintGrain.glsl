// Looks like an old film: grain, darker corners, and a single tone.
#pragma property _ColorBuffer white
#pragma property _NoiseTex gray
#pragma property _NoiseTex_ST 1 1 0 0
#pragma property _intensityMultiplier 1
#pragma property _noiseStrength 1
#pragma property _VignetteRadius 128
#pragma property _VignetteStrength 1
#pragma property _ToneColor 1 1 1 1
#pragma property _Contrast 1
#pragma cull None
#pragma depth Always Off
#pragma vertex
#pragma include FullScreen
#pragma fragment
uniform sampler2D _ColorBuffer;
uniform sampler2D _NoiseTex;
uniform vec4 _NoiseTex_ST;
uniform float _intensityMultiplier;
uniform float _noiseStrength;
uniform float _VignetteRadius;
uniform float _VignetteStrength;
uniform vec4 _ToneColor;
uniform float _Contrast;
void main() {
  vec4 under = texture(_ColorBuffer, Uv);
  float light = dot(under.rgb, vec3(0.299, 0.587, 0.114));
  vec3 color = vec3((light - 0.5) * _Contrast + 0.5);
  color *= _ToneColor.rgb;
  float grain = texture(_NoiseTex, Uv * _NoiseTex_ST.xy + _NoiseTex_ST.zw).r - 0.5;
  color += grain * 0.12 * _noiseStrength;
  vec2 corner = (Uv - 0.5) * textureSize(_ColorBuffer, 0);
  float away = max(length(corner) - _VignetteRadius, 0.0) / max(length(vec2(textureSize(_ColorBuffer, 0))) * 0.5, 1.0);
  color *= 1.0 - clamp(away * _VignetteStrength, 0.0, 1.0);
  result = vec4(color * (0.7 + 0.1 * _intensityMultiplier), under.a);
}
