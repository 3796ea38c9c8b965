// Writes the distance of things: 0 at the camera, 1 at its far plane.
#pragma cull None
#pragma fragment
void main() {
  bool flat_ = Projection[3][3] == 1.0;
  float far = flat_ ? (Projection[3][2] - 1.0) / Projection[2][2] : Projection[3][2] / (Projection[2][2] + 1.0);
  float away = -(View * vec4(WorldPosition, 1)).z / far;
  result = vec4(vec3(away), 1);
}
