// Adds a little color each time that a pixel is painted. What something solid hides is not.
#pragma blend SrcAlpha One
#pragma fragment
uniform vec4 _OverdrawColor;
void main() { result = _OverdrawColor; }
