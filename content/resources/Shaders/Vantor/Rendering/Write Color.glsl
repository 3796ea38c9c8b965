// One color for all, set for the whole picture.
#pragma cull None
#pragma fragment
uniform vec4 _RenderColor;
void main() { result = _RenderColor; }
