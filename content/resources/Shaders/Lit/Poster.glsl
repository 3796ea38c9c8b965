// A picture that hangs in the scene, on paper with its own color.
#pragma property _MainTex white
#pragma property _Color #FFFFFF
#pragma property _Paper #2A3455
#pragma tag RenderType Opaque
#pragma fragment
#pragma include Light
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform vec4 _Paper;
void main() {
  vec4 picture = texture(_MainTex, Uv);
  vec3 paint = mix(_Paper.rgb, picture.rgb, picture.a) * _Color.rgb;
  result = vec4(Lit(paint, 0.0), 1);
}
