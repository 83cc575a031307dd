// A sonar wave: a bright ring with echoes behind it, over a filling that is clear in the middle.

uniform vec4 _RingColor = vec4(1.0);
uniform vec4 _BaseColor = vec4(1.0);

float ring(float radius, float at, float halfWidth)
{
    return 1.0 - smoothstep(halfWidth, halfWidth + fwidth(radius) * 1.5, abs(radius - at));
}

vec4 shade()
{
    float radius = length(uv * 2.0 - 1.0);
    float front = ring(radius, 0.98, 0.009);
    float echoes = ring(radius, 0.9, 0.004) * 0.5 + ring(radius, 0.78, 0.002) * 0.3 + pow(min(radius, 1.0), 16.0) * 0.5;
    float alpha = max(front, echoes * step(radius, 0.98)) * _RingColor.a + _BaseColor.a * radius * step(radius, 0.98);
    return vec4(mix(mix(_BaseColor.rgb, _RingColor.rgb, radius), vec3(1.0), front * 0.7), min(alpha, 1.0));
}
