// Cracks that spread with the damage, and the white flash of a hit.

uniform float _Flash = 0.0;
uniform float _OverlayPower = 0.0;

float zigzag(float x) { return abs(fract(x) - 0.5); }

vec4 shade()
{
    vec4 c = texture(_MainTex, uv) * tint * _Color;
    vec2 p = uv - vec2(0.45, 0.55);
    float reach = length(p);
    // Five jagged rays from one point, thinning out towards their tips.
    float ray = zigzag(atan(p.y, p.x) * 0.7958 + zigzag(reach * 6.0) * 0.45) * reach;
    float crack = 1.0 - smoothstep(-0.004, 0.004, ray - 0.05 * (_OverlayPower * 0.7 - reach));
    vec3 cracked = mix(c.rgb, vec3(0.14, 0.10, 0.18), crack * step(0.01, _OverlayPower));
    return vec4(mix(cracked, vec3(1.0), _Flash), c.a);
}
