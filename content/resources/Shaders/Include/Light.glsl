#pragma keyword LAMPLIT
#pragma detail SHADOWS 400
#pragma detail SOFT_SHADOWS 600
uniform sampler2D _SunDepths;

// FourNearest returns the four texels around a place, which is also in texels. Between interpolates them.
vec4 FourNearest(sampler2D depths, vec2 place) {
#ifdef GL_ARB_texture_gather
  return textureGather(depths, place / vec2(textureSize(depths, 0))).wzxy;
#else
  ivec2 first = ivec2(place - 0.5);
  vec4 nearest;
  for (int i = 0; i < 4; ++i) nearest[i] = texelFetch(depths, first + ivec2(i & 1, i >> 1), 0).r;
  return nearest;
#endif
}
float Between(vec4 nearest, vec2 place) {
  vec2 part = fract(place - 0.5);
  return mix(mix(nearest.x, nearest.y, part.x), mix(nearest.z, nearest.w, part.x), part.y);
}

#ifdef SOFT_SHADOWS
// Compares with 4 by 4 texels of the sun's depth map, weighted so that the shadow has a soft edge.
float RaysThatArrive(vec2 place, float depth) {
  ivec2 first = ivec2(place - 1.5);
  vec2 part = fract(place - 1.5);
  vec4 across = vec4(1.0 - part.x, 2.0 - part.x, 1.0 + part.x, part.x);
  vec4 upwards = vec4(1.0 - part.y, 2.0 - part.y, 1.0 + part.y, part.y);
  float lit = 0.0;
  for (int y = 0; y < 4; ++y) {
    vec4 depths;
    for (int x = 0; x < 4; ++x) depths[x] = texelFetch(_SunDepths, first + ivec2(x, y), 0).r;
    lit += upwards[y] * dot(across, step(depth, depths));
  }
  return lit / 16.0;
}
#else
float RaysThatArrive(vec2 place, float depth) {
  return Between(step(depth, FourNearest(_SunDepths, place)), place);
}
#endif

// How much of the sun reaches this point.
float Sunlit() {
#ifdef SHADOWS
  if (SunDirection.w == 0.0) return 1.0;
  vec3 seen = SunPlace + FacetSunPlace;
  vec3 aside = abs(seen - 0.5);
  if (max(max(aside.x, aside.y), aside.z) > 0.49) return 1.0;
  return RaysThatArrive(seen.xy * vec2(textureSize(_SunDepths, 0)), seen.z);
#else
  return 1.0;
#endif
}

// Late afternoon light: a warm sun, blue shade from above, lamps, and a warm rim of the given strength.
vec3 Lit(vec3 color, float rim) {
  vec3 leaning = Leaning;
  // The light looks painted: it spreads wide, with a warm edge where it turns into shade.
  float bright = smoothstep(-0.2, 0.75, leaning.x) * Sunlit();
  float turn = 4.0 * bright * (1.0 - bright);
  vec3 shade = mix(AmbientGround.rgb, AmbientSky.rgb, leaning.y * 0.5 + 0.5);
  vec3 light = shade + SunColor.rgb * (bright + vec3(0.08, 0.02, 0.0) * turn);
#ifdef LAMPLIT
  vec3 n = Facing;
  for (int i = 0; i < LAMPS; ++i) {
    vec3 way = PointPosition[i].xyz - WorldPosition;
    float closeness = inversesqrt(dot(way, way) + 0.0001);
    float near = clamp(1.0 - PointPosition[i].w / closeness, 0.0, 1.0);
    light += PointColor[i].rgb * (near * near * (dot(n, way) * closeness * 0.4 + 0.6));
  }
#endif
  float aside = 1.0 - clamp(leaning.z, 0.0, 1.0);
  float edge = aside * aside * aside;
  float back = clamp(leaning.y * 0.5 + 0.6, 0.0, 1.0);
  return color * light + RimColor.rgb * edge * back * rim;
}

// Bright colors get close to white, but never reach it.
vec3 Held(vec3 color) {
  vec3 over = max(color - 0.62, 0.0) * (1.0 / 0.38);
  vec3 grown = 1.0 + over * (1.0 + over * (0.46 + over * 0.26));  // about exp(over), but much faster
  return min(color, 0.62) + 0.38 - 0.38 / grown;
}

vec3 Fogged(vec3 color) { return mix(Held(color), FogColor.rgb, Fog); }
