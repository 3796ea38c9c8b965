// Paints everything red.
#pragma cull None
#pragma fragment
void main() { result = vec4(1, 0, 0, 1); }
