// A thing cast in one metal: only light and dark remain of its own colours.

vec4 shade()
{
    vec4 c = texture(_MainTex, uv) * tint;
    return vec4(_Color.rgb * (0.15 + 1.5 * dot(c.rgb, vec3(0.3, 0.59, 0.11))), c.a);
}
