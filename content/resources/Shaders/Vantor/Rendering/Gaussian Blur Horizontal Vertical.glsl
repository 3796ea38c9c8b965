// A soft blur, first horizontal and then vertical.
#pragma property _MainTex white
#pragma property _BlurSize 1
#pragma cull None
#pragma depth Always Off
uniform sampler2D _MainTex;
uniform float _BlurSize;
#pragma pass Across
#pragma vertex
#pragma include FullScreen
#pragma fragment
#pragma include Blur
void main() { result = Blurred(_MainTex, vec2(_BlurSize, 0)); }
#pragma pass Down
#pragma vertex
#pragma include FullScreen
#pragma fragment
#pragma include Blur
void main() { result = Blurred(_MainTex, vec2(0, _BlurSize)); }
