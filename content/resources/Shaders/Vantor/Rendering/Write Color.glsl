// Draws everything in one color, which is set for the whole picture.
#pragma cull None
#pragma fragment
uniform vec4 _RenderColor;
void main() { result = _RenderColor; }
