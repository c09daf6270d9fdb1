uniform sampler2D _MainTex;
uniform vec4 _Color;
in vec2 vUv;
out vec4 oColor;

void main() { oColor = texture(_MainTex, vUv) * _Color; }
