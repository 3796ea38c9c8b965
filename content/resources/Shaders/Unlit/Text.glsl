// Letters. The picture only says how much of each pixel they cover.
#pragma property _MainTex white
#pragma queue 3000
#pragma tag RenderType Transparent
#pragma blend SrcAlpha OneMinusSrcAlpha
#pragma cull None
#pragma depth LessEqual Off
#pragma fragment
#pragma include Widget
uniform sampler2D _MainTex;
void main() {
  result = Finish(vec4(Tint.rgb, Tint.a * texture(_MainTex, Uv).r));
}
