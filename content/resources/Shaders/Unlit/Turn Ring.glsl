// The ring under the character whose turn it is: a flat quad above the ground. The dark edge adds contrast.
#pragma property _Color #FFFFFFFF
#pragma property _Tint #FFFFFFFF
#pragma tag RenderType Transparent
#pragma queue 2460
#pragma blend SrcAlpha OneMinusSrcAlpha
#pragma cull None
#pragma depth LessEqual Off
#pragma offset -3
#pragma fragment
uniform vec4 _Color;
uniform vec4 _Tint;
void main() {
  vec2 at = Uv * 2.0 - 1.0;
  float away = length(at);
  float fromPoint = abs(fract(atan(at.y, at.x) * 0.63662) - 0.5);
  float outer = 0.76 + max(0.0, 0.18 - fromPoint * 1.5);
  float outside = max(away - outer, 0.68 - away);
  float pixel = fwidth(away);
  float line = 1.0 - smoothstep(-pixel, pixel, outside);
  float edge = (1.0 - smoothstep(0.02, 0.05 + pixel, outside)) * 0.35;
  float glow = away < 0.7 ? away * away * 0.7 : 0.0;
  float light = max(line, glow);
  float alpha = light + edge * (1.0 - light);
  vec3 color = mix(vec3(0.08, 0.1, 0.18), _Tint.rgb, light / max(alpha, 0.001));
  result = vec4(color * _Color.rgb, alpha * _Color.a);
}
