// Shows a sprite only within a circle in the world, whose rim glows.

uniform float _MaskSize = 0.0;
uniform vec4 _MaskPosition = vec4(0.0);

vec4 shade()
{
    float inside = _MaskSize - distance(world.xy, _MaskPosition.xy);
    vec4 color = texture(_MainTex, uv) * tint;
    color.rgb += 1.0 - smoothstep(0.0, 0.4, inside);
    color.a *= smoothstep(0.0, 0.1, inside);
    return color;
}
