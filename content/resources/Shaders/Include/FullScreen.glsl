// For passes over a whole picture: place the corners as they are.
void main() {
  Uv = uv;
  gl_Position = vec4(position, 1);
}
