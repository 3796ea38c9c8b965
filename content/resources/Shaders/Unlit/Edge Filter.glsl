// Smooths the jagged edges in a picture. The brightness around a pixel shows the direction of an edge, and the
// pixel is blended along it.
#pragma cull None
#pragma depth Always Off
#pragma vertex
#pragma include FullScreen
#pragma fragment
uniform sampler2D _MainTex;
vec3 At(int x, int y) { return texelFetch(_MainTex, ivec2(x, y), 0).rgb; }
float Brightness(vec3 color) { return dot(color.rg, vec2(0.4, 0.6)); }
void main() {
  ivec2 size = textureSize(_MainTex, 0), here = ivec2(Uv * vec2(size));
  ivec2 low = max(here - 1, 0), high = min(here + 1, size - 1);
  vec3 left = At(low.x, here.y), right = At(high.x, here.y), below = At(here.x, low.y), above = At(here.x, high.y);
  vec2 along = abs(vec2(Brightness(below - above), Brightness(right - left)));
  float contrast = max(max(along.x, along.y), 0.1);  // faint edges are blended less
  // The nearer an edge is to horizontal or vertical, the longer its steps are.
  float slope = min(along.x, along.y) / contrast;
  along *= mix(0.65, 0.25, min(slope * 2.0, 1.0)) / contrast;
  vec3 blended = (left + right) * along.x + (below + above) * along.y;
  result = vec4(At(here.x, here.y) * (1.0 - along.x - along.y) + blended * 0.5, 1);
}
