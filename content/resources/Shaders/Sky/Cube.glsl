// A sky of six pictures around the scene.
#pragma property _Tex white
// Drawn after everything solid, and only where nothing solid covers it.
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
