// Marks along a path on the map, up to _Length: moving arrows if the path is open, resting dots if not.
#pragma property _Color #FFFFFFFF
#pragma property _Length 1
#pragma property _Open 1
#pragma property _MainTex_ST 1 1 0 0
#pragma queue 2600
#pragma tag RenderType Transparent
#pragma blend SrcAlpha OneMinusSrcAlpha
#pragma cull None
#pragma depth LessEqual Off
#pragma fragment
uniform vec4 _Color;
uniform float _Length;
uniform float _Open;
uniform vec4 _MainTex_ST;
void main() {
  float across = abs(Uv.y * 2.0 - 1.0);
  float along = Uv.x * _MainTex_ST.x * 7.0;
  float dot_ = smoothstep(0.36, 0.28, length(vec2((fract(along) - 0.5) * 1.5, across)));
  float arrow = abs(fract(along + across * 0.36 - Time.x * 0.5) - 0.5);
  float line = smoothstep(0.52, 0.44, across);
  vec4 lit = vec4(mix(Tint.rgb, vec3(1.0, 0.98, 0.88), smoothstep(0.17, 0.11, arrow) * line),
                  max(line, (1.0 - across) * 0.7));
  lit.rgb *= 1.0 - 0.3 * smoothstep(0.3, 0.42, across) * line;
  result = mix(vec4(1, 1, 1, dot_), lit, _Open) * _Color;
  result.a *= step(Uv.x, _Length);
}
