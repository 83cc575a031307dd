// Cooled lava around a line of flowing lava: angular lumps with glowing cracks. Only visible where the rock has been dug away. The line is
// 12.4 wide, of which the lava fills 8.

// A wave with straight flanks, so that the edges look broken.
float facet(float at)
{
    return abs(fract(at) * 2.0 - 1.0);
}

vec4 shade()
{
    float outside = abs(uv.y * 2.0 - 1.0) * 6.2 - 4.0;
    vec2 p = world.xy;
    float lumps = facet(dot(p, vec2(0.41, 0.23))) + facet(dot(p, vec2(-0.27, 0.53))) + 0.5 * facet(dot(p, vec2(0.93, -0.71))) - 1.25;
    float inner = outside + 0.28 * lumps, outer = outside - 1.45 - 0.55 * lumps;
    float pixel = fwidth(outside) + 0.004;

    vec2 q = p + 0.55 * sin(p.yx * vec2(1.9, 1.4) + 0.8 * sin(p * 0.9));
    float side = facet(dot(q, vec2(0.47, 0.11))) - facet(dot(q, vec2(-0.19, 0.58)));
    vec3 color = mix(vec3(0.22, 0.15, 0.26), vec3(0.3, 0.21, 0.33), smoothstep(-0.02, 0.02, side));
    float glow = 0.1 * (1.0 - clamp(inner / 1.1, 0.0, 1.0)); // the cracks close on the way out
    color = mix(vec3(0.91, 0.27, 0.12), color, smoothstep(0.0, 0.03, abs(side) - glow));
    color = mix(vec3(0.66, 0.2, 0.12), color, smoothstep(-pixel, pixel, inner - 0.16));
    color = mix(color, vec3(0.14, 0.1, 0.18), smoothstep(-pixel, pixel, outer + 0.1));
    return vec4(color, smoothstep(-pixel, pixel, inner) * (1.0 - smoothstep(-pixel, pixel, outer)) * tint.a);
}
