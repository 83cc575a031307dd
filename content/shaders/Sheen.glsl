// A highlight at the upper left and a shadow at the lower right, which don't move while the sprite spins.

uniform float _OverlayRotation = 0.0;

vec4 shade()
{
    vec4 c = texture(_MainTex, uv) * tint * _Color;
    float toLight = radians(135.0 - _OverlayRotation);
    float side = dot(vec2(uv.x - 0.5, 0.5 - uv.y), vec2(cos(toLight), sin(toLight)));
    return vec4(c.rgb * (1.0 + 0.22 * smoothstep(0.17, 0.18, side) - 0.22 * smoothstep(0.17, 0.18, -side)), c.a);
}
