// A picture behind everything, without light. If it is too narrow, it is mirrored at both ends.
#pragma property _MainTex white
#pragma property _Color #FFFFFF
#pragma property _Pictures 1
#pragma queue 2400
#pragma tag RenderType Background
#pragma depth LessEqual Off
#pragma fragment
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform float _Pictures;
void main() {
  float across = (Uv.x - 0.5) * _Pictures + 0.5;
  result = vec4(textureLod(_MainTex, vec2(1.0 - abs(1.0 - abs(across)), Uv.y), 0.0).rgb * _Color.rgb, 1);
}
