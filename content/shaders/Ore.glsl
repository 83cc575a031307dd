// A piece of ore. A glint crosses it every few seconds, and where only lamps light it, it keeps a glow of its own.

const float ownLight = 0.85;
const float glintsPerSecond = 0.22;

vec4 shade()
{
    vec4 ore = texture(_MainTex, uv) * tint;
    // One band sweeps the whole mine, so neighbours glint one after another. It is narrower than a piece, and slants across bars and
    // crystals, or it would bleach them. It spares the ink outline.
    float sweep = fract((world.x + world.y * 0.7) * 0.09 - _Time * glintsPerSecond);
    float glint = smoothstep(0.013, 0.006, abs(sweep - 0.5)) * smoothstep(0.2, 0.35, max(ore.r, max(ore.g, ore.b)));
    float glow = ownLight * _ADDITIONALLIGHTS;
    emission = ore.rgb * glow + glint * 0.55;
    return ore * _Color * vec4(vec3(1.0 - glow), 1.0);
}
