// The same soft circle as the picture "Glow". In software, calculating it takes a third of the time of reading the picture.

#pragma round

vec4 shade()
{
    vec2 point = uv * 2.0 - 1.0;
    return vec4(vec3(1.0), 1.0 - smoothstep(0.0, 1.0, length(point))) * tint * _Color;
}
