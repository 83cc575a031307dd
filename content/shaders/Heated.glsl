// Metal and fire that glow more the hotter they are.

uniform float _HeatSlider = 0.0;
uniform float _Heated = 0.0;

vec4 shade()
{
    vec4 c = texture(_MainTex, uv) * tint * _Color;
    return vec4(c.rgb * mix(vec3(1.0), vec3(2.4, 1.7, 1.1), clamp(_HeatSlider + _Heated, 0.0, 1.0)), c.a);
}
