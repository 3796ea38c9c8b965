// Copies the picture unchanged, as the first layer.
#pragma property _ColorBuffer white
#pragma cull None
#pragma depth Always Off
#pragma vertex
#pragma include FullScreen
#pragma fragment
uniform sampler2D _ColorBuffer;
void main() { result = texture(_ColorBuffer, Uv); }
