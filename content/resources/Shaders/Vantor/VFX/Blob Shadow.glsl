// A soft spot on the ground, as dark as its vertices say.
#pragma property _Color #141A2E99
#pragma queue 2450
#pragma tag RenderType Transparent
#pragma blend SrcAlpha OneMinusSrcAlpha
#pragma depth LessEqual Off
#pragma offset -2
#pragma fragment
uniform vec4 _Color;
void main() { result = _Color * Tint; }
