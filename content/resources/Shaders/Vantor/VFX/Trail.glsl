// A ribbon in the colors of its vertices, brightest along the edge that its second attachment draws.
#pragma property _Color #FFFFFFFF
#pragma property _Shine 0.2
#pragma queue 3000
#pragma tag RenderType Transparent
#pragma blend One OneMinusSrcAlpha
#pragma cull None
#pragma depth LessEqual Off
#pragma fragment
uniform vec4 _Color;
uniform float _Shine;
void main() {
  vec4 paint = _Color * Tint;
  paint.rgb = mix(paint.rgb, vec3(1.0, 0.98, 0.92), smoothstep(0.22, 0.14, Uv.y) * 0.7 * paint.a);
  paint.a *= smoothstep(1.0, 0.55, Uv.y);
  result = vec4(paint.rgb * paint.a, paint.a * (1.0 - _Shine));
}
