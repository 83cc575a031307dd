// Lava in flat tones that drift downwards. The pattern lies in the world, so pieces that overlap show no seam.

vec4 shade()
{
    vec2 p = vec2(world.x * 1.1, (world.y + _Time * 1.6) * 0.5);
    p += 0.7 * sin(p.yx * vec2(1.3, 0.9) + _Time * 0.6);
    float heat = sin(p.x) * sin(p.y * 0.8) + 0.45 * sin(p.x * 2.1 + p.y * 1.7);
    float edge = fwidth(heat);
    vec3 color = mix(vec3(0.72, 0.2, 0.12), vec3(0.91, 0.27, 0.12), smoothstep(-edge, edge, heat + 0.75));
    color = mix(color, vec3(1.0, 0.54, 0.16), smoothstep(-edge, edge, heat - 0.35));
    return vec4(mix(color, vec3(1.0, 0.81, 0.25), smoothstep(-edge, edge, heat - 0.95)), 1.0);
}
