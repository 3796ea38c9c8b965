// Six pictures around the world.
#pragma property _Tex white
#pragma queue 1000
#pragma tag RenderType Background
#pragma cull None
#pragma depth Always Off
#pragma vertex
void main() {
  Place();
  gl_Position = (Projection * vec4(mat3(View) * position, 1)).xyww;
}
#pragma fragment
uniform samplerCube _Tex;
void main() { result = texture(_Tex, LocalPosition); }
