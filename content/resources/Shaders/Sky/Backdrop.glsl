// A picture behind everything, in no light.
#pragma property _MainTex white
#pragma property _Color #FFFFFF
#pragma queue 2400
#pragma tag RenderType Background
#pragma depth LessEqual Off
#pragma fragment
uniform sampler2D _MainTex;
uniform vec4 _Color;
void main() {
  result = vec4(textureLod(_MainTex, Uv, 0.0).rgb * _Color.rgb, 1);
}
