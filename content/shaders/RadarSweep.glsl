// The radar's disc: an afterglow that trails the stick, which turns anticlockwise, and two rings that it lights up.

uniform vec4 _Dir = vec4(0.0, 1.0, 0.0, 0.0); // where the stick points

vec4 shade()
{
    vec2 point = uv * 2.0 - 1.0;
    float radius = length(point);
    float behind = fract(atan(point.x * _Dir.y - point.y * _Dir.x, dot(point, _Dir.xy)) / 6.28318);
    float trail = exp(-behind * 11.0) * smoothstep(0.0, 0.003, behind);
    float rings = 1.0 - smoothstep(0.002, 0.007, min(abs(radius - 0.5), abs(radius - 0.985)));
    float glow = trail * 0.2 * smoothstep(0.08, 0.3, radius) * (1.0 - 0.6 * radius);
    return vec4(tint.rgb, (glow + rings * exp(-behind * 5.0) * 0.3) * step(radius, 0.995) * tint.a);
}
