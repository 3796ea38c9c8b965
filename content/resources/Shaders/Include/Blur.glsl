// Blurs along one direction with nine samples. The direction's length is in pixels of the source.
vec4 Blurred(sampler2D source, vec2 direction) {
  vec2 pixel = direction / vec2(textureSize(source, 0));
  vec4 sum = texture(source, Uv) * 0.2270270;
  sum += (texture(source, Uv + pixel * 1.3846154) + texture(source, Uv - pixel * 1.3846154)) * 0.3162162;
  sum += (texture(source, Uv + pixel * 3.2307692) + texture(source, Uv - pixel * 3.2307692)) * 0.0702703;
  return sum;
}
