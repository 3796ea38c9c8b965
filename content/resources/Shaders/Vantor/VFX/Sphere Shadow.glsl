// Darkens the ground under four spheres (center and radius). Higher spheres cast wider and fainter shadows.
#pragma include Ground
uniform vec4 _Sphere0;
uniform vec4 _Sphere1;
uniform vec4 _Sphere2;
uniform vec4 _Sphere3;
float Light(vec4 sphere) {
  vec3 way = sphere.xyz - WorldPosition;
  float reach = sphere.w * 1.5 + abs(way.y) * 0.35 + 0.001;
  float near = max(1.0 - dot(way.xz, way.xz) / (reach * reach), 0.0);
  return 1.0 - near * near * sphere.w * 1.2 / reach;
}
void main() { result = Shade((1.0 - Light(_Sphere0) * Light(_Sphere1) * Light(_Sphere2) * Light(_Sphere3)) * 0.62); }
