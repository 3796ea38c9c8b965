// Shared by all widgets: they are clipped at the edges of their panels, and may be drawn in gray.
#pragma given CLIPPED Clip0
#pragma given CLIPPED_AGAIN Clip1
uniform mat4 Clip0;
uniform mat4 Clip1;
uniform mat4 Clip2;
uniform float Faded;

float Inside(mat4 clip) {
  if (clip[2].x == 0.0) return 1.0;
  vec2 place = vec2(dot(clip[0].xy, LocalPosition.xy), dot(clip[0].zw, LocalPosition.xy)) + clip[1].xy;
  vec2 edge = clamp((1.0 - abs(place)) * clip[1].zw, 0.0, 1.0);
  return edge.x * edge.y;
}

vec4 Finish(vec4 color) {
  color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), Uv2.x);
  color.a *= 1.0 - Faded;
#ifdef CLIPPED
  color.a *= Inside(Clip0);
#endif
#ifdef CLIPPED_AGAIN
  color.a *= Inside(Clip1) * Inside(Clip2);
#endif
  return color;
}
