// Takes the steps out of a picture's edges: the brightness at a pixel's four corners says which way an edge
// runs, and the pixel is blended along it.
#pragma cull None
#pragma depth Always Off
#pragma vertex
void main() {
  Uv = uv;
  gl_Position = vec4(position, 1);
}
#pragma fragment
uniform sampler2D _MainTex;
vec3 At(vec2 pixels) { return textureLod(_MainTex, Uv + pixels * Screen.zw, 0.0).rgb; }
float Brightness(vec2 pixels) { return dot(At(pixels), vec3(0.35, 0.5, 0.15)); }
void main() {
  float rising = Brightness(vec2(0.5, 0.5)) - Brightness(vec2(-0.5, -0.5));
  float falling = Brightness(vec2(0.5, -0.5)) - Brightness(vec2(-0.5, 0.5));
  vec2 along = vec2(falling - rising, rising + falling);
  float contrast = max(max(abs(along.x), abs(along.y)), 0.06);  // a faint edge is blended less far
  // The flatter an edge lies, the longer are its steps.
  float slope = min(abs(along.x), abs(along.y)) / contrast;
  along *= mix(0.85, 0.4, min(slope * 2.0, 1.0)) / contrast;
  result = vec4((At(along) + At(-along)) * 0.5, 1);
}
