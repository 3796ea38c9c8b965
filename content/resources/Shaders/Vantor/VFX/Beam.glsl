// A strip between two points, as far along as _Length says.
#pragma property _MainTex white
#pragma property _Color #FFFFFFFF
#pragma property _Length 1
#pragma queue 3000
#pragma tag RenderType Transparent
#pragma blend SrcAlpha One
#pragma cull None
#pragma depth LessEqual Off
#pragma fragment
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform float _Length;
void main() {
  float across = 1.0 - abs(Uv.y * 2.0 - 1.0);
  float core = smoothstep(0.0, 0.5, across) * (0.85 + 0.15 * sin(Uv.x * 30.0 - Time.x * 18.0));
  result = texture(_MainTex, Uv) * _Color * Tint;
  result.rgb = mix(result.rgb, vec3(1), smoothstep(0.55, 1.0, across) * 0.6);
  result.a *= core * step(Uv.x, _Length);
}
