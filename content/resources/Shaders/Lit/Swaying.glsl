// For things that move in the wind. Flags move more with growing x, corn and reeds more with growing height.
#pragma property _AlongX 0
#pragma property _AlongY 0
#pragma property _Pace 1
#pragma tag RenderType Swaying
#pragma vertex
uniform float _AlongX;
uniform float _AlongY;
uniform float _Pace;
void main() {
  Place();
  float loose = max(position.x * _AlongX + position.y * _AlongY, 0.0);
  float gust = sin((Time.x * 1.6 - (WorldPosition.x + WorldPosition.z) * 0.7) * _Pace);
  WorldPosition += vec3(0.6, 0.3, -0.7) * gust * loose;
  Tint.rgb *= 1.0 + gust * min(loose, 0.12);
  gl_Position = ViewProjection * vec4(WorldPosition, 1);
}
#pragma fragment
#pragma include Light
void main() { result = vec4(Fogged(Lit(Tint.rgb * Stroke, 0.06)), 1); }
