// Adds a little color each time that a pixel is painted, also behind what stands in front.
#pragma blend SrcAlpha One
#pragma cull None
#pragma depth Always Off
#pragma fragment
uniform vec4 _OverdrawColor;
void main() { result = _OverdrawColor; }
