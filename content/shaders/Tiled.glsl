// A texture that repeats _Tilling times across the sprite.

uniform vec4 _Tilling = vec4(1.0);

vec4 shade()
{
    return texture(_MainTex, fract(uv * _Tilling.xy)) * tint;
}
