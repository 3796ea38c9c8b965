// Fog over everything that is not marked as seen (stencil bit 1).
#pragma property _ColorBuffer white
#pragma property _Color #8E9AC0CC
#pragma stencil NotEqual 1 Keep 1
#pragma blend SrcAlpha OneMinusSrcAlpha
#pragma cull None
#pragma depth Always Off
#pragma vertex
#pragma include FullScreen
#pragma fragment
uniform sampler2D _ColorBuffer;
uniform vec4 _Color;
void main() {
  float light = dot(texture(_ColorBuffer, Uv).rgb, vec3(0.299, 0.587, 0.114));
  float drift = sin(Uv.x * 9.0 + Time.x * 0.3) * sin(Uv.y * 7.0 - Time.x * 0.2) * 0.12;
  result = vec4(_Color.rgb * (0.55 + 0.45 * light), clamp(_Color.a + drift, 0.0, 1.0));
}
