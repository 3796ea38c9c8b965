// Turns a particle's quad towards the camera, or along its way.
void PlaceParticle() {
  Place();
  vec3 right = vec3(View[0][0], View[1][0], View[2][0]);
  vec3 up = vec3(View[0][1], View[1][1], View[2][1]);
  vec3 way = mat3(ObjectToWorld) * normal;
  vec2 seen = vec2(dot(way, right), dot(way, up));
  float far = length(seen);
  vec2 corner = uv2;
  if (far > 0.0001) {
    vec2 along = seen / far;
    float half_ = length(uv2) * 0.7071;
    vec2 side = uv * 2.0 - 1.0;
    corner = along * side.y * (half_ + far) + vec2(along.y, -along.x) * side.x * half_;
  }
  WorldPosition += right * corner.x + up * corner.y;
  gl_Position = ViewProjection * vec4(WorldPosition, 1);
}
