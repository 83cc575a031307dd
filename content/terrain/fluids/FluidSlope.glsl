// The density of the merged drops: here in red, a step towards the light in green, a step away from it in blue.
#define RAW

vec4 shade()
{
    vec2 size = vec2(textureSize(_MainTex, 0));
    vec2 toLight = vec2(-0.4 * size.y / size.x, 1.0) * 0.016;
    return vec4(texture(_MainTex, uv).a, texture(_MainTex, uv + toLight).a, texture(_MainTex, uv - toLight).a, 1.0);
}
