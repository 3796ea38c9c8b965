// Shared by all shaders for shadows on the ground.
#pragma property _Color #000000FF
#pragma queue 2450
#pragma tag RenderType Transparent
#pragma blend SrcAlpha OneMinusSrcAlpha
#pragma depth LessEqual Off
#pragma vertex
// Draws the shadow a little nearer to the camera than it lies, so that paving and grass do not show through.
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
// A shadow is never black.
vec4 Shade(float dark) { return vec4(max(_Color.rgb, vec3(0.09, 0.11, 0.24)), _Color.a * Tint.a * dark); }
