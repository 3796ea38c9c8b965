// Stores how far the sun's rays get, from 0 to 1. It replaces every solid shader while shadows are drawn.
#pragma tag RenderType Opaque
#pragma fragment
void main() {
  result = vec4(gl_FragCoord.z);
}
