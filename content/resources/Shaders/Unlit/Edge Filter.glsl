// Takes the steps out of a picture's edges: the brightness around a pixel says which way an edge runs, and the
// pixel is blended along it.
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
float Brightness(int right, int up) {
  return dot(texelFetch(_MainTex, ivec2(gl_FragCoord.xy) + ivec2(right, up), 0).rg, vec2(0.4, 0.6));
}
void main() {
  vec2 along = vec2(Brightness(0, -1) - Brightness(0, 1), Brightness(1, 0) - Brightness(-1, 0));
  float contrast = max(max(abs(along.x), abs(along.y)), 0.06);  // a faint edge is blended less far
  // The flatter an edge lies, the longer are its steps.
  float slope = min(abs(along.x), abs(along.y)) / contrast;
  along *= mix(0.85, 0.4, min(slope * 2.0, 1.0)) / contrast;
  result = vec4((At(along) + At(-along)) * 0.5, 1);
}
