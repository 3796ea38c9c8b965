// Like Solid, but transparent: for glass, ghosts and water.
#pragma property _Color #FFFFFF80
#pragma property _MainTex white
#pragma tag RenderType Transparent
#pragma queue 3000
#pragma blend SrcAlpha OneMinusSrcAlpha
#pragma depth LessEqual Off
#pragma fragment
#pragma include Light
uniform sampler2D _MainTex;
uniform vec4 _Color;
void main() {
  vec4 paint = texture(_MainTex, Uv) * Tint * _Color;
  result = vec4(Fogged(Lit(paint.rgb * Stroke, 1.0)), paint.a);
}
