// The light of a late afternoon: a warm sun in soft steps, blue shade from above, a warm rim, and fog.
vec3 Lit(vec3 color, vec3 facing) {
  vec3 n = normalize(facing);
  vec3 eye = normalize(CameraPosition.xyz - WorldPosition);
  float sun = dot(n, SunDirection.xyz);
  // Painted light: wide, with a warm edge where it turns into shade.
  float bright = smoothstep(-0.25, 0.85, sun);
  float turn = smoothstep(-0.3, 0.1, sun) * smoothstep(0.5, 0.1, sun);
  vec3 shade = mix(AmbientGround.rgb, AmbientSky.rgb, n.y * 0.5 + 0.5);
  vec3 light = shade + SunColor.rgb * bright + SunColor.rgb * vec3(0.16, 0.05, 0.0) * turn;
  for (int i = 0; i < 4; ++i) {
    vec3 way = PointPosition[i].xyz - WorldPosition;
    float near = clamp(1.0 - length(way) * PointPosition[i].w, 0.0, 1.0);
    light += PointColor[i].rgb * near * near * (dot(n, normalize(way + vec3(0.0001))) * 0.4 + 0.6);
  }
  float edge = pow(1.0 - clamp(dot(n, eye), 0.0, 1.0), 3.0);
  float back = clamp(n.y * 0.5 + 0.6, 0.0, 1.0);
  return color * light + RimColor.rgb * edge * back;
}

// Bright colors come near to white and never reach it.
vec3 Held(vec3 color) {
  vec3 over = max(color - 0.62, 0.0);
  return min(color, 0.62) + 0.38 * (1.0 - exp(-over / 0.38));
}

vec3 Fogged(vec3 color) {
  color = Held(color);
  float away = length(CameraPosition.xyz - WorldPosition);
  float thick = clamp((away - FogRange.x) * FogRange.y, 0.0, 1.0);
  float low = FogRange.w > 0.0 ? clamp((FogRange.z - WorldPosition.y) * FogRange.w, 0.0, 1.0) : 1.0;
  return mix(color, FogColor.rgb, thick * (2.0 - thick) * low * FogColor.a);
}
