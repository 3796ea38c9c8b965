// Nothing but the shape.
#pragma cull Back
#pragma fragment
void main() { result = vec4(1); }
