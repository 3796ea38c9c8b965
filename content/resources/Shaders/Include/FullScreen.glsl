// For passes over a whole picture: the corners already have their places on the screen.
void main() {
  Uv = uv;
  gl_Position = vec4(position, 1);
}
