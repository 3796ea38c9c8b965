// What the shadows on the ground share.
#pragma property _Color #000000FF
#pragma queue 2450
#pragma tag RenderType Transparent
#pragma blend SrcAlpha OneMinusSrcAlpha
#pragma depth LessEqual Off
#pragma vertex
// Drawn a little nearer than it lies, so that paving and grass do not come through.
void main() {
  Place();
#ifdef SPREAD
  WorldPosition = vec3(ObjectToWorld * vec4(position * SPREAD, 1));
#endif
  vec3 eye = ToEye(WorldPosition);
  gl_Position = ViewProjection * vec4(WorldPosition + eye * (0.035 / max(eye.y, 0.15)), 1);
}
#pragma fragment
uniform vec4 _Color;
// Shade is never black.
vec4 Shade(float dark) { return vec4(max(_Color.rgb, vec3(0.09, 0.11, 0.24)), _Color.a * Tint.a * dark); }
