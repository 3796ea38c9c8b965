// Distorts the picture wherever the distortion picture differs from its neutral blue.
#pragma property _ColorBuffer white
#pragma property _DistortionBuffer bump
#pragma blend SrcAlpha OneMinusSrcAlpha
#pragma cull None
#pragma depth Always Off
#pragma vertex
#pragma include FullScreen
#pragma fragment
uniform sampler2D _ColorBuffer;
uniform sampler2D _DistortionBuffer;
void main() {
  vec2 lean = texture(_DistortionBuffer, Uv).xy * 2.0 - 1.0;
  float bent = step(0.02, length(lean));
  result = vec4(texture(_ColorBuffer, Uv + lean * 0.04).rgb, bent);
}
