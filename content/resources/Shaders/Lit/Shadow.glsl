// How far the sun's rays get, from 0 to 1. It stands in for every solid shader.
#pragma tag RenderType Opaque
#pragma fragment
void main() {
  result = vec4(gl_FragCoord.z);
}
