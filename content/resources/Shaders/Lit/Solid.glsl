// For everything that is carved, built or grown. The vertex colors are its paint; uv2.x makes it glow, and
// uv2.y makes it metal.
#pragma property _Color #FFFFFF
#pragma property _MainTex white
#pragma property _Glow #000000
#pragma property _Rim 1
#pragma property _Weathered 0
#pragma property _Gray 0
#pragma property _Edge #00000000
#pragma tag RenderType Opaque
#pragma detail METAL 300
#pragma detail FINE 600
#pragma keyword LOW_SPECULAR_INTENSITY_ON
#pragma given TEXTURED _MainTex
#pragma given WEATHERED _Weathered
#pragma given GRAY _Gray
#pragma given EDGED _Edge
#pragma fragment
#pragma include Light
#pragma include Noise
uniform sampler2D _MainTex;
uniform vec4 _Color;
uniform vec4 _Glow;
uniform float _Rim;
uniform float _Weathered;  // how unevenly it has faded over the years
uniform float _Gray;       // how much color it has lost
uniform vec4 _Edge;        // a glow around its outline
void main() {
  vec3 paint = Tint.rgb * Stroke;
#ifdef GRAY
  paint = mix(paint, vec3(dot(paint, vec3(0.299, 0.587, 0.114))), _Gray);
#endif
  paint *= _Color.rgb;
#ifdef TEXTURED
  paint *= texture(_MainTex, Uv).rgb;
#endif
#ifdef WEATHERED
  vec2 spot = WorldPosition.xz + WorldPosition.y * vec2(0.3, 0.8);
  float worn = Noise(spot * 0.45) - 0.5;
#ifdef FINE
  worn += Noise(spot * 1.9) * 0.4 - 0.2;
#endif
  paint *= 1.0 + worn * _Weathered * vec3(1.3, 1.0, 0.5);
#endif
  vec3 color = Lit(paint, _Rim);
#ifdef METAL
  // Metal reflects a bright sky above a dark ground.
  vec3 leaning = Leaning;
  vec2 mirrored = 2.0 * leaning.z * leaning.yx - EyeLean;
  float sky = smoothstep(-0.1, 0.25, mirrored.x) * 0.55 + smoothstep(0.55, 0.9, mirrored.y) * 0.9;
#ifdef LOW_SPECULAR_INTENSITY_ON
  sky *= 0.5;
#endif
  color = mix(color, paint * (0.45 + 1.3 * sky), Uv2.y * 0.65);
#endif
  color = mix(color, paint * 1.6 + 0.15, Uv2.x) + _Glow.rgb;
#ifdef EDGED
  float aside = 1.0 - clamp(Leaning.z, 0.0, 1.0);
  color = mix(color, _Edge.rgb, smoothstep(0.45, 0.9, aside) * _Edge.a);
#endif
  result = vec4(Fogged(color), 1);
}
