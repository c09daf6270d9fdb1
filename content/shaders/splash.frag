// Blends the picture before into the new one, a little earlier on the left.
uniform sampler2D _MainTex, _tex1;
uniform float _startTime, _endTime, _now;
in vec2 vUv;
out vec4 oColor;

void main() {
  float share = (_now - _startTime) / max(_endTime - _startTime, .001);
  oColor = mix(texture(_tex1, vUv), texture(_MainTex, vUv), smoothstep(0., 1., share * 1.6 - vUv.x * .6));
}
