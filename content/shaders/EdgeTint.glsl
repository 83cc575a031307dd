// Colours the picture from its edges inwards.

uniform vec4 _TintColor = vec4(1.0);
uniform float _FinalMultiplier = 0.0;

vec4 shade()
{
    vec4 c = texture(_MainTex, uv);
    float edge = smoothstep(0.25, 0.8, length(uv - 0.5));
    return vec4(mix(c.rgb, _TintColor.rgb, edge * _TintColor.a * _FinalMultiplier), c.a);
}
