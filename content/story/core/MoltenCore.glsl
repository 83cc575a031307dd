// A ball of molten metal that turns slowly, white-hot in the middle and with a flickering rim.

vec4 shade()
{
    vec2 point = (uv * 2.0 - 1.0) * 1.15;
    float radius = length(point), angle = atan(point.y, point.x);
    float rim = 1.07 + 0.03 * sin(angle * 13.0 + _Time * 1.3) + 0.025 * sin(angle * 22.0 - _Time * 2.1);
    float bulge = sqrt(max(1.0 - radius * radius, 0.0));
    vec2 p = point / (1.0 + bulge) * 11.0 + vec2(_Time * 0.25, 0.0);
    p += 0.8 * sin(p.yx * 1.1 + _Time * 0.4);
    float heat = 0.2 * sin(p.x) * sin(p.y) + 0.1 * sin(p.x * 1.9 + p.y * 1.4) + bulge;
    float edge = fwidth(heat), pixel = fwidth(radius);
    vec3 color = mix(vec3(1.0, 0.54, 0.16), vec3(1.0, 0.7, 0.2), smoothstep(-edge, edge, heat - 0.42));
    color = mix(color, vec3(1.0, 0.85, 0.35), smoothstep(-edge, edge, heat - 0.72));
    color = mix(color, vec3(1.0, 0.97, 0.78), smoothstep(-edge, edge, heat - 0.98));
    color = mix(color, vec3(1.0, 0.35, 0.2), smoothstep(-pixel, pixel, radius - 1.0));
    return vec4(color, 1.0 - smoothstep(-pixel, pixel, radius - rim));
}
