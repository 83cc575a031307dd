// Parts of enemies: 1 is their own colour, 2 is white.

uniform float _ColorMultiplier = 1.0;

vec4 shade()
{
    vec4 c = texture(_MainTex, uv) * tint * _Color;
    return vec4(mix(c.rgb, vec3(1.0), clamp(_ColorMultiplier - 1.0, 0.0, 1.0)), c.a);
}
