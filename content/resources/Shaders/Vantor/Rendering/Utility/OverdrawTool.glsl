// Adds a little color each time a pixel is painted. Pixels hidden behind something solid are not counted.
#pragma blend SrcAlpha One
#pragma fragment
uniform vec4 _OverdrawColor;
void main() { result = _OverdrawColor; }
