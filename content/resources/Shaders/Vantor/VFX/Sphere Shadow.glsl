// Darkens the ground under four spheres, each a center and a radius.
#pragma property _Color #141A2EFF
#pragma queue 2450
#pragma tag RenderType Transparent
#pragma blend SrcAlpha OneMinusSrcAlpha
#pragma depth LessEqual Off
#pragma offset -2
#pragma fragment
uniform vec4 _Color;
uniform vec4 _Sphere0;
uniform vec4 _Sphere1;
uniform vec4 _Sphere2;
uniform vec4 _Sphere3;
float Dark(vec4 sphere) {
  vec3 way = sphere.xyz - WorldPosition;
  float away = max(length(way), 0.001);
  return clamp(way.y / away, 0.0, 1.0) * min(sphere.w * sphere.w / (away * away), 1.0);
}
void main() {
  float light = (1.0 - Dark(_Sphere0)) * (1.0 - Dark(_Sphere1)) * (1.0 - Dark(_Sphere2)) * (1.0 - Dark(_Sphere3));
  result = vec4(_Color.rgb, _Color.a * Tint.a * (1.0 - light) * 0.8);
}
