// The shape of a picture with few pixels, in one colour and with a crisp edge.

vec4 shade()
{
    float alpha = texture(_MainTex, uv).a;
    return vec4(tint.rgb, tint.a * clamp((alpha - 0.5) / max(fwidth(alpha) * 1.5, 0.001) + 0.5, 0.0, 1.0));
}
