// Writing with a pulsing glow behind it.
#pragma property _MainTex clear
#pragma property _MainTex_ST 1 1 0 0
#pragma property _BlurTex clear
#pragma property _GlowColor #6FB7D9FF
#pragma queue 3000
#pragma tag RenderType Transparent
#pragma blend SrcAlpha OneMinusSrcAlpha
#pragma cull None
#pragma depth LessEqual Off
#pragma fragment
uniform sampler2D _MainTex;
uniform sampler2D _BlurTex;
uniform vec4 _MainTex_ST;
uniform vec4 _GlowColor;
void main() {
  vec2 place = Uv * _MainTex_ST.xy + _MainTex_ST.zw;
  vec4 text = texture(_MainTex, place);
  float glow = texture(_BlurTex, place).a * (0.75 + 0.25 * sin(Time.x * 2.5));
  result = vec4(mix(_GlowColor.rgb, text.rgb, text.a), max(text.a, glow * _GlowColor.a));
}
