// Cuts a surface out of the merged drops, with an ink rim, a highlight towards the light and a shade away from it. Bubbles rise in it.
#pragma switch _FluidPasses

uniform float _FluidPasses = 0.0;
uniform sampler2D _FluidOutline;
uniform vec4 _Body = vec4(1.0);
uniform vec4 _Light = vec4(1.0);
uniform vec4 _Dark = vec4(1.0);
uniform vec4 _Ink = vec4(0.0, 0.0, 0.0, 1.0);

float above(float level, float value) { return smoothstep(level - 0.02, level + 0.02, value); }

// 1 in a pale bubble, -1 in a dark one. Each has a cell of the world to itself.
float bubble()
{
    vec2 place = world.xy * 1.3 - vec2(0.0, _Time * 0.2), cell = floor(place);
    vec2 dice = fract(sin(vec2(dot(cell, vec2(12.99, 78.23)), dot(cell, vec2(39.35, 11.14)))) * 4375.85);
    float size = 0.06 + 0.15 * dice.x * dice.x, edge = fwidth(place.x);
    vec2 off = place - cell - mix(vec2(size), vec2(1.0 - size), dice.yx);
    return smoothstep(size, size - edge * 1.5, length(off)) * (dice.y > 0.45 ? 1.0 : -1.0);
}

vec4 shade()
{
#ifdef _FluidPasses_ON
    vec3 density = texture(_FluidOutline, gl_FragCoord.xy / vec2(textureSize(_FluidOutline, 0))).rgb;
    float spot = bubble();
    vec3 body = mix(_Body.rgb, spot > 0.0 ? _Light.rgb : _Dark.rgb, abs(spot) * 0.45);
    vec3 color = mix(_Light.rgb, mix(_Dark.rgb, body, above(0.5, density.b)), above(0.45, density.g));
    return vec4(mix(_Ink.rgb, color, above(0.45, density.r)), above(0.3, density.r));
#else
    return vec4(_Body.rgb, above(0.25, texture(_MainTex, uv).a));
#endif
}
