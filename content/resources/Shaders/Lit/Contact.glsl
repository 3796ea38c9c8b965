// A soft dark spot under an object: a flat quad just above the ground. Not drawn if the sun casts shadows.
#pragma property _Color #141A2E8C
#pragma tag RenderType Transparent
#pragma queue 2450
#pragma blend SrcAlpha OneMinusSrcAlpha
#pragma cull None
#pragma depth LessEqual Off
#pragma offset -2
#pragma vertex
void main() {
  Place();
  if (SunDirection.w > 0.0) gl_Position = vec4(2, 2, 2, 1);
}
#pragma fragment
uniform vec4 _Color;
void main() {
  float away = length(Uv * 2.0 - 1.0);
  float soft = clamp(1.0 - away, 0.0, 1.0);
  result = vec4(_Color.rgb, _Color.a * Tint.a * soft * soft * (3.0 - 2.0 * soft));
}
