// Two pictures that rotate and scroll on top of each other.
#pragma property _MainTex white
#pragma property _MainTex_ST 1 1 0 0
#pragma property _BumpMap white
#pragma property _BumpMap_ST 1 1 0 0
#pragma property _MainTex1 white
#pragma property _MainTex1_ST 1 1 0 0
#pragma property _BumpMap1 white
#pragma property _BumpMap1_ST 1 1 0 0
#pragma property _Color #FFFFFFFF
#pragma queue 3000
#pragma tag RenderType Transparent
#pragma blend SrcAlpha One
#pragma cull None
#pragma depth LessEqual Off
#pragma fragment
uniform sampler2D _MainTex;
uniform vec4 _MainTex_ST;
uniform sampler2D _BumpMap;
uniform vec4 _BumpMap_ST;
uniform mat4 _Rotation;
uniform sampler2D _MainTex1;
uniform vec4 _MainTex1_ST;
uniform sampler2D _BumpMap1;
uniform vec4 _BumpMap1_ST;
uniform mat4 _Rotation1;
uniform vec4 _Color;
vec2 Turned(vec2 place, mat4 rotation, vec4 part) {
  mat2 turn = mat2(rotation);
  if (turn == mat2(0.0)) turn = mat2(1.0);  // no rotation is set
  return (turn * (place - 0.5) + 0.5) * part.xy + part.zw;
}
void main() {
  vec4 first = texture(_MainTex, Turned(Uv, _Rotation, _MainTex_ST)) * texture(_BumpMap, Turned(Uv, _Rotation, _BumpMap_ST));
  vec4 second = texture(_MainTex1, Turned(Uv, _Rotation1, _MainTex1_ST)) * texture(_BumpMap1, Turned(Uv, _Rotation1, _BumpMap1_ST));
  result = first * second * _Color * Tint;
}
