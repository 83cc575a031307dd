// Turns the screen white, with a warmer colour as it fades.

uniform float _FinalMultiplier = 0.0;

vec4 shade()
{
    vec4 c = texture(_MainTex, uv);
    vec3 light = mix(vec3(1.0, 0.72, 0.35), vec3(1.0, 1.0, 0.97), _FinalMultiplier);
    return vec4(mix(c.rgb, light, _FinalMultiplier), c.a);
}
