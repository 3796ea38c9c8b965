// From one picture to another, as _Tween goes from 0 to 1.
#pragma property _MainTex white
#pragma property _SecondaryTex white
#pragma property _Tween 0
#pragma queue 3000
#pragma tag RenderType Transparent
#pragma blend SrcAlpha OneMinusSrcAlpha
#pragma cull None
#pragma depth LessEqual Off
#pragma fragment
#pragma include Widget
uniform sampler2D _MainTex;
uniform sampler2D _SecondaryTex;
uniform float _Tween;
void main() {
  vec3 color = mix(texture(_MainTex, Uv).rgb, texture(_SecondaryTex, Uv).rgb, _Tween);
  result = Finish(vec4(color, 1) * Tint);
}
