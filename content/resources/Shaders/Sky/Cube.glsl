// Six pictures around the world.
#pragma property _Tex white
// After all that is solid, and only where nothing of it stands.
#pragma queue 2400
#pragma tag RenderType Background
#pragma cull None
#pragma depth LessEqual Off
#pragma vertex
void main() {
  Place();
  gl_Position = (Projection * vec4(mat3(View) * position, 1)).xyww;
}
#pragma fragment
uniform samplerCube _Tex;
void main() { result = texture(_Tex, LocalPosition); }
