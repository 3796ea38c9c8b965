// Draws only the shape, in white.
#pragma cull Back
#pragma fragment
void main() { result = vec4(1); }
