// The radar's disc: an afterglow that trails the stick, which turns anticlockwise, and two rings that it lights up. It covers half of the
// window, so it avoids slow functions.

uniform vec4 _Dir = vec4(0.0, 1.0, 0.0, 0.0); // where the stick points

#pragma round
#pragma flat _Dir

// Returns the angle from the stick as a share of a full turn. This takes half the time of atan and is accurate to half a degree.
float turnBehind(vec2 point)
{
    float along = dot(point, _Dir.xy), across = point.x * _Dir.y - point.y * _Dir.x;
    float share = across / (abs(along) + abs(across) + 0.000001), size = abs(share);
    share += 0.482 * share * (1.0 - size) * (2.0 * size - 1.0);
    return fract(0.25 * (along < 0.0 ? 2.0 - share : share));
}

vec4 shade()
{
    vec2 point = uv * 2.0 - 1.0;
    float radius = length(point);
    float behind = turnBehind(point);
    float fading = exp(-behind * 5.0);
    float trail = fading * fading * min(behind * 500.0, 1.0);
    float rings = 1.0 - smoothstep(0.002, 0.007, min(abs(radius - 0.5), abs(radius - 0.985)));
    float glow = trail * 0.2 * smoothstep(0.08, 0.3, radius) * (1.0 - 0.6 * radius);
    return vec4(tint.rgb, (glow + rings * fading * 0.3) * step(radius, 0.995) * tint.a);
}
