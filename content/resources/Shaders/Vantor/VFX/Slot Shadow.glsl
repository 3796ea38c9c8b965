// The shadow of a figure on the ground, dark where the picture taken from the light is red.
#pragma property _MainTex black
#pragma include Ground
uniform sampler2D _MainTex;
void main() {
  vec2 edge = clamp((0.5 - abs(Uv - 0.5)) * 12.0, 0.0, 1.0);
  result = Shade(min(texture(_MainTex, Uv).r * 1.5, 1.0) * edge.x * edge.y * 0.85);
}
