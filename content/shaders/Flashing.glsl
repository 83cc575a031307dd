// Turns white for a moment.

uniform float _Flash = 0.0;

vec4 shade()
{
    vec4 c = texture(_MainTex, uv) * tint * _Color;
    return vec4(mix(c.rgb, vec3(1.0), _Flash), c.a);
}
