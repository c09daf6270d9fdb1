// Corners arrive where the camera sees them.
layout(location = 0) in vec4 aPosition;
layout(location = 1) in vec2 aUv;
layout(location = 2) in vec4 aColor;
uniform vec4 _MainTex_ST;
out vec2 vUv;
out vec4 vColor;

void main() {
  vUv = aUv * _MainTex_ST.xy + _MainTex_ST.zw;
  vColor = aColor;
  gl_Position = aPosition;
}
