// Everything that is carved, built or grown: the vertex colors are its paint, uv2.x makes it shine by itself, uv2.y
// is metal.
#pragma property _Color #FFFFFF
#pragma property _MainTex white
#pragma property _Glow #000000
#pragma tag RenderType Opaque
#pragma detail METAL 300
#pragma keyword LOW_SPECULAR_INTENSITY_ON
#pragma fragment
#pragma include Light
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform vec4 _Glow;
void main() {
  vec3 paint = texture(_MainTex, Uv).rgb * Tint.rgb * _Color.rgb;
  vec3 n = normalize(WorldNormal);
  vec3 color = Lit(paint, n);
#ifdef METAL
  // Metal mirrors a bright sky over a dark ground.
  vec3 eye = normalize(CameraPosition.xyz - WorldPosition);
  vec3 mirrored = reflect(-eye, n);
  float sky = smoothstep(-0.1, 0.25, mirrored.y) * 0.55 + smoothstep(0.55, 0.9, dot(mirrored, SunDirection.xyz)) * 0.9;
#ifdef LOW_SPECULAR_INTENSITY_ON
  sky *= 0.5;
#endif
  color = mix(color, paint * (0.45 + 1.3 * sky), Uv2.y * 0.65);
#endif
  color = mix(color, paint * 1.6 + 0.15, Uv2.x) + _Glow.rgb;
  result = vec4(Fogged(color), 1);
}
