// Writes the direction that each surface faces, relative to the camera.
#pragma tag RenderType Transparent
#pragma fragment
void main() {
  vec3 seen = mat3(View) * Facing;
  result = vec4(seen.xy * 0.5 + 0.5, 1, 1);
}
