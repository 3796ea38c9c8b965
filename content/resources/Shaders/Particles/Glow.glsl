// A soft round spot that adds light to what is behind it.
#pragma property _MainTex white
#pragma property _Color #FFFFFFFF
#pragma property _Core 0
#pragma queue 3000
#pragma tag RenderType Transparent
#pragma blend SrcAlpha One
#pragma cull None
#pragma depth LessEqual Off
#pragma given TEXTURED _MainTex
#pragma fragment
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform float _Core;
void main() {
  float away = length(Uv * 2.0 - 1.0);
  float soft = smoothstep(1.0, _Core, away);
  result = Tint * _Color;
#ifdef TEXTURED
  result *= texture(_MainTex, Uv);
#endif
  result.a *= soft * soft;
}
