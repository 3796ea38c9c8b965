// Makes bright areas glow: two ways to add the glow, three ways to find those areas, and a blur in two steps.
#pragma property _ColorBuffer black
#pragma property _Threashold #808080FF
#pragma property _Intensity #FFFFFFFF
#pragma property _BlurSize 1
#pragma cull None
#pragma depth Always Off
uniform sampler2D _MainTex;
uniform sampler2D _ColorBuffer;
uniform vec4 _Threashold;
uniform vec4 _Intensity;
uniform float _BlurSize;
#pragma pass Add
#pragma vertex
#pragma include FullScreen
#pragma fragment
void main() { result = texture(_ColorBuffer, Uv) + vec4(texture(_MainTex, Uv).rgb * _Intensity.rgb, 0); }
#pragma pass Screen
#pragma vertex
#pragma include FullScreen
#pragma fragment
void main() {
  vec4 under = texture(_ColorBuffer, Uv);
  result = vec4(1.0 - (1.0 - under.rgb) * (1.0 - clamp(texture(_MainTex, Uv).rgb * _Intensity.rgb, 0.0, 1.0)), under.a);
}
#pragma pass Normal
#pragma vertex
#pragma include FullScreen
#pragma fragment
void main() {
  vec3 color = texture(_MainTex, Uv).rgb;
  result = vec4(max(color - _Threashold.rgb, 0.0), 1);
}
#pragma pass Luminance
#pragma vertex
#pragma include FullScreen
#pragma fragment
void main() {
  vec3 color = texture(_MainTex, Uv).rgb;
  float light = dot(color, vec3(0.299, 0.587, 0.114));
  result = vec4(color * max(light - dot(_Threashold.rgb, vec3(0.333)), 0.0) / max(light, 0.001), 1);
}
#pragma pass Dot
#pragma vertex
#pragma include FullScreen
#pragma fragment
void main() {
  vec3 color = texture(_MainTex, Uv).rgb;
  result = vec4(color * max(dot(color, color) - dot(_Threashold.rgb, _Threashold.rgb), 0.0), 1);
}
#pragma pass Across
#pragma vertex
#pragma include FullScreen
#pragma fragment
#pragma include Blur
void main() { result = Blurred(_MainTex, vec2(_BlurSize, 0)); }
#pragma pass Down
#pragma vertex
#pragma include FullScreen
#pragma fragment
#pragma include Blur
void main() { result = Blurred(_MainTex, vec2(0, _BlurSize)); }
