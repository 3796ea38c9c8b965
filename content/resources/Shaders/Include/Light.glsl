uniform sampler2D _SunDepths;
uniform mat4 _WorldToSun;

// How much of the sun reaches this point: 4 by 4 of its rays, weighted so that a shadow's edge is soft.
float Sunlit(vec3 n) {
  if (SunDirection.w == 0.0) return 1.0;
  vec3 seen = (_WorldToSun * vec4(WorldPosition + n * 0.06 + SunDirection.xyz * 0.05, 1)).xyz * 0.5 + 0.5;
  if (any(lessThan(seen, vec3(0.01))) || any(greaterThan(seen, vec3(0.99)))) return 1.0;
  vec2 place = seen.xy * vec2(textureSize(_SunDepths, 0)) - 1.5;
  ivec2 first = ivec2(place);
  vec2 part = fract(place);
  vec4 across = vec4(1.0 - part.x, 2.0 - part.x, 1.0 + part.x, part.x);
  vec4 upwards = vec4(1.0 - part.y, 2.0 - part.y, 1.0 + part.y, part.y);
  float lit = 0.0;
  for (int y = 0; y < 4; ++y) {
    vec4 depths;
    for (int x = 0; x < 4; ++x) depths[x] = texelFetch(_SunDepths, first + ivec2(x, y), 0).r;
    lit += upwards[y] * dot(across, step(seen.z, depths));
  }
  return lit / 16.0;
}

// The light of a late afternoon: a warm sun, blue shade from above, lamps, and so much of a warm rim.
vec3 Lit(vec3 color, vec3 facing, float rim) {
  vec3 n = normalize(facing);
  vec3 eye = normalize(CameraPosition.xyz - WorldPosition);
  float sun = dot(n, SunDirection.xyz);
  // Painted light: wide, with a warm edge where it turns into shade.
  float bright = smoothstep(-0.2, 0.75, sun) * Sunlit(n);
  float turn = 4.0 * bright * (1.0 - bright);
  vec3 shade = mix(AmbientGround.rgb, AmbientSky.rgb, n.y * 0.5 + 0.5);
  vec3 light = shade + SunColor.rgb * (bright + vec3(0.08, 0.02, 0.0) * turn);
  for (int i = 0; i < 4; ++i) {
    vec3 way = PointPosition[i].xyz - WorldPosition;
    float near = clamp(1.0 - length(way) * PointPosition[i].w, 0.0, 1.0);
    light += PointColor[i].rgb * near * near * (dot(n, normalize(way + vec3(0.0001))) * 0.4 + 0.6);
  }
  float edge = pow(1.0 - clamp(dot(n, eye), 0.0, 1.0), 3.0);
  float back = clamp(n.y * 0.5 + 0.6, 0.0, 1.0);
  return color * light + RimColor.rgb * edge * back * rim;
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
