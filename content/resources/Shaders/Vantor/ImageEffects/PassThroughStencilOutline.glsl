// Draws a line around the shapes in the outline picture, but nothing inside them.
#pragma property _ColorBuffer white
#pragma property _OutlineTexture black
#pragma blend SrcAlpha OneMinusSrcAlpha
#pragma cull None
#pragma depth Always Off
#pragma vertex
#pragma include FullScreen
#pragma fragment
uniform sampler2D _OutlineTexture;
void main() {
  vec2 pixel = 1.5 / vec2(textureSize(_OutlineTexture, 0));
  vec3 here = texture(_OutlineTexture, Uv).rgb, most = vec3(0);
  for (int i = 0; i < 8; ++i) {
    float turn = float(i) * 0.7853982;
    most = max(most, texture(_OutlineTexture, Uv + vec2(cos(turn), sin(turn)) * pixel).rgb);
  }
  float inside = step(0.05, max(here.r, max(here.g, here.b)));
  float near = step(0.05, max(most.r, max(most.g, most.b)));
  result = vec4(most, near * (1.0 - inside));
}
