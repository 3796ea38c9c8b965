// Darkens everything that the light does not reach. White in the light's depth picture means lit.
#pragma property _LightDepthTexture white
#pragma property _Color #141A2E8C
#pragma queue 2450
#pragma blend SrcAlpha OneMinusSrcAlpha
#pragma depth LessEqual Off
#pragma offset -1
#pragma fragment
uniform sampler2D _LightDepthTexture;
uniform mat4 _LightMV;
uniform mat4 _LightMVP;
uniform float _LightInverseFarPlane;
uniform vec4 _Color;
void main() {
  vec4 seen = _LightMVP * vec4(WorldPosition, 1);
  vec2 place = seen.xy / seen.w * 0.5 + 0.5;
  float away = abs((_LightMV * vec4(WorldPosition, 1)).z) * _LightInverseFarPlane;
  float nearest = texture(_LightDepthTexture, place).r;
  vec2 edge = smoothstep(vec2(0.5), vec2(0.44), abs(place - 0.5));
  result = vec4(_Color.rgb, _Color.a * smoothstep(0.004, 0.03, away - nearest) * edge.x * edge.y);
}
