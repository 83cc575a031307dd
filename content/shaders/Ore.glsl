// A piece of ore, with a glint every few seconds. Where only lamps light it, it also glows.

const float ownLight = 0.85;
const float glintsPerSecond = 0.22;

vec4 shade()
{
    vec4 ore = texture(_MainTex, uv) * tint;
    // A single band moves over the whole mine, so that neighbouring pieces glint one after another. It is narrower than a piece, or it
    // would make bars and crystals too bright, and leaves out the ink outline.
    float sweep = fract((world.x + world.y * 0.7) * 0.09 - _Time * glintsPerSecond);
    float glint = smoothstep(0.013, 0.006, abs(sweep - 0.5)) * smoothstep(0.2, 0.35, max(ore.r, max(ore.g, ore.b)));
    float glow = ownLight * _ADDITIONALLIGHTS;
    emission = ore.rgb * glow + glint * 0.55;
    return ore * _Color * vec4(vec3(1.0 - glow), 1.0);
}
