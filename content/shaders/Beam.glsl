// A laser beam on a line: a white core in a sheath of the line's colour, and a halo that fills the rest of its width.

uniform vec2 _MainTexScale = vec2(1, 1); // x is the beam's length, so that pulses and ripples keep their size
uniform vec2 _NoiseScale = vec2(1, 1);
uniform float _Sheath = 0.2;             // its share of the width
uniform float _Tip = 0.6;                // the length over which each end is rounded

// The blur is capped: at the rounded ends the value jumps from pixel to pixel, which would draw a hairline across the tip.
float within(float value, float edge)
{
    return clamp((edge - value) / clamp(fwidth(value) * 1.5, 0.001, 0.25) + 0.5, 0.0, 1.0);
}

vec4 shade()
{
    float along = uv.x * _MainTexScale.x, ripple = uv.x * _NoiseScale.x;
    float end = max(1.0 - min(along, _MainTexScale.x - along) / _Tip, 0.0);
    float across = abs(uv.y * 2.0 - 1.0) / max(sqrt(1.0 - end * end), 0.01);
    float sheath = _Sheath * (1.0 + 0.1 * sin(along * 2.6 - _Time * 34.0) + 0.05 * sin(ripple * 7.3 - _Time * 51.0));
    float halo = pow(max(1.0 - across, 0.0), 2.0) * 0.75;
    float coil = within(abs((uv.y * 2.0 - 1.0) - _Sheath * 1.6 * sin(ripple * 3.4 - _Time * 22.0)), _Sheath * 0.07) * (1.0 - end);
    vec3 color = mix(tint.rgb, vec3(1.0), max(within(across, sheath * 0.55), coil * 0.7));
    return vec4(color, max(max(within(across, sheath), halo), coil) * tint.a);
}
