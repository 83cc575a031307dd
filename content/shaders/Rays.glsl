// Twelve rays from the middle, crisp at any size. They begin in the inner colour and run out in the outer one, over a round glow.

uniform vec4 _Inner = vec4(1.0);
uniform vec4 _Outer = vec4(1.0);
uniform vec4 _Halo = vec4(0.0);
uniform float _Fading = 0.2; // from this share of the radius on

const float turn = 6.28318, count = 12.0;

vec4 shade()
{
    vec2 point = uv * 2.0 - 1.0;
    float radius = max(length(point), 0.001);
    float away = abs(fract(atan(point.y, point.x) * count / turn + 0.5) - 0.5); // 0 in the middle of a ray, 0.5 between two
    float sharpness = turn * radius / (count * max(fwidth(radius), 0.0001));
    float fading = smoothstep(_Fading, 1.0, radius); // eased, or the rays would seem to end at a round edge
    vec4 ray = mix(_Inner, _Outer, fading);
    ray.a *= clamp((0.25 - away) * sharpness + 0.5, 0.0, 1.0) * (1.0 - fading);
    float glow = _Halo.a * pow(max(1.0 - radius, 0.0), 2.0);
    float alpha = ray.a + glow * (1.0 - ray.a);
    return vec4(mix(_Halo.rgb, ray.rgb, ray.a / max(alpha, 0.001)), alpha) * tint;
}
