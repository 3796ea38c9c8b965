// Up to three pictures on top of each other, each in its own color.
#pragma property _Texture0 clear
#pragma property _Texture1 clear
#pragma property _Texture2 clear
#pragma property _Color0 #FFFFFFFF
#pragma property _Color1 #FFFFFFFF
#pragma property _Color2 #FFFFFFFF
#pragma cull None
#pragma depth Always Off
#pragma vertex
#pragma include FullScreen
#pragma fragment
uniform sampler2D _Texture0;
uniform sampler2D _Texture1;
uniform sampler2D _Texture2;
uniform vec4 _Color0;
uniform vec4 _Color1;
uniform vec4 _Color2;
vec4 Over(vec4 under, vec4 over) {
  float alpha = over.a + under.a * (1.0 - over.a);
  return vec4((over.rgb * over.a + under.rgb * under.a * (1.0 - over.a)) / max(alpha, 0.001), alpha);
}
void main() {
  result = Over(Over(texture(_Texture0, Uv) * _Color0, texture(_Texture1, Uv) * _Color1), texture(_Texture2, Uv) * _Color2);
}
