// Cuts a surface out of the merged drops, with an ink rim, a highlight towards the light and a shade away from it.
#pragma switch _FluidPasses

uniform float _FluidPasses = 0.0;
uniform sampler2D _FluidOutline;
uniform vec4 _Body = vec4(1.0);
uniform vec4 _Light = vec4(1.0);
uniform vec4 _Dark = vec4(1.0);
uniform vec4 _Ink = vec4(0.0, 0.0, 0.0, 1.0);

float above(float level, float value) { return smoothstep(level - 0.02, level + 0.02, value); }

vec4 shade()
{
#ifdef _FluidPasses_ON
    vec3 density = texture(_FluidOutline, gl_FragCoord.xy / vec2(textureSize(_FluidOutline, 0))).rgb;
    vec3 color = mix(_Light.rgb, mix(_Dark.rgb, _Body.rgb, above(0.5, density.b)), above(0.45, density.g));
    return vec4(mix(_Ink.rgb, color, above(0.45, density.r)), above(0.3, density.r));
#else
    return vec4(_Body.rgb, above(0.25, texture(_MainTex, uv).a));
#endif
}
