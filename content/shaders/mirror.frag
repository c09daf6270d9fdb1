// What the camera behind the mirror has filmed, turned over. It holds its colours times alpha.
uniform sampler2D _MainTex;
in vec4 vAt;
in vec4 vColor;
out vec4 oColor;

void main() {
  vec2 at = vAt.xy / vAt.w * .5 + .5;
  oColor = texture(_MainTex, vec2(1. - at.x, at.y)) * vColor;
  oColor.rgb *= vColor.a;
}
