layout(location = 0) in vec4 aPosition;
layout(location = 2) in vec4 aColor;
out vec4 vAt;
out vec4 vColor;

void main() {
  vAt = aPosition;
  vColor = aColor;
  gl_Position = aPosition;
}
