#pragma property _MainTex white
#pragma queue 3000
#pragma tag RenderType Transparent
#pragma blend SrcAlpha OneMinusSrcAlpha
#pragma cull None
#pragma depth LessEqual Off
#pragma detail FINE 600
#pragma fragment
#pragma include Widget
uniform sampler2D _MainTex;

// A picture drawn at less than half its size would have jagged edges. Four samples smooth them.
vec4 Picture() {
#ifndef FINE
  return texture(_MainTex, Uv);
#else
  vec2 across = dFdx(Uv), up = dFdy(Uv);
  if (length(across * vec2(textureSize(_MainTex, 0))) < 2.2) return texture(_MainTex, Uv);
  vec2 a = (across + up) * 0.25, b = (across - up) * 0.25;
  return 0.25 * (texture(_MainTex, Uv + a) + texture(_MainTex, Uv - a) + texture(_MainTex, Uv + b) +
                 texture(_MainTex, Uv - b));
#endif
}

void main() {
  result = Finish(Picture() * Tint);
}
