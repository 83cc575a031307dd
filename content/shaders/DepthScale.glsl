// The depth scale of the HUD: sky, turf and rock that gets darker, with a mark every 20 metres. uv2.y is the depth at its middle.

uniform float _Metres = 400.0; // from its upper end to its lower one
uniform float _Aspect = 26.0;

vec4 shade()
{
    float metres = uv2.y + (0.5 - uv.y) * _Metres;
    vec3 rock = mix(vec3(0.72, 0.45, 0.27), vec3(0.59, 0.39, 0.54), smoothstep(600.0, 2200.0, metres));
    rock = mix(rock, vec3(0.25, 0.29, 0.47), smoothstep(3400.0, 5000.0, metres));
    vec3 colour = metres < 0.0 ? vec3(0.56, 0.80, 0.90) : metres < 10.0 ? vec3(0.50, 0.69, 0.41) : rock;

    float mark = floor(metres / 20.0 + 0.5);
    bool isLong = mod(mark, 5.0) < 0.5;
    float ink = 1.0 - smoothstep(0.7, 1.4, abs(metres - mark * 20.0));
    if (mark > 0.5 && (isLong || uv.x > 0.55)) colour = mix(colour, vec3(0.14, 0.10, 0.18), ink * 0.6);

    // Round ends.
    vec2 fromAxis = vec2(uv.x - 0.5, max(abs(uv.y - 0.5) * _Aspect - (_Aspect - 1.0) * 0.5, 0.0));
    return vec4(colour, 1.0 - smoothstep(0.46, 0.5, length(fromAxis))) * tint * _Color;
}
