// Hides the depths that the player has not come near yet; it fades in along its upper edge.

vec4 shade()
{
    return vec4(1.0, 1.0, 1.0, smoothstep(0.0, 0.11, 1.0 - uv.y)) * tint * _Color;
}
