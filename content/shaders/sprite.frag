uniform sampler2D _MainTex;
in vec2 vUv;
in vec4 vColor;
out vec4 oColor;

void main() {
  oColor = texture(_MainTex, vUv) * vColor;
#ifdef FILMED  // it holds its colours times alpha
  oColor.rgb *= vColor.a;
#endif
}
