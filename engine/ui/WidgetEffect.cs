/*
 * Swaps the material of the Graphic on the same object for one that can grey the picture and light
 * up its edge. The setters store their value and call Apply, which copies the settings into that
 * material. WhenEnabled remembers the material it finds and WhenDisabled puts it back, so the two
 * must alternate.
 */
namespace Engine;

public enum WidgetTone { None, Grey }

public enum WidgetEdge
{
    None,
    /// <summary>A light moves along the edge of the sprite.</summary>
    Shiny,
}

/// <summary>Applies an effect to the image on the same object while it is enabled.</summary>
public sealed class WidgetEffect : Component
{
    /// <summary>
    /// The reach is scaled by width over height to cover equal texels both ways: on a 200 by 100
    /// texture, 7 across and 7 up. The step of 0.7854 is an eighth of a turn, so eight samples make
    /// a circle, and the lowest alpha among them decides how strongly a pixel shines.
    /// </summary>
    static readonly Shader _shader = new("WidgetEffect", """
        uniform float _Grey = 0.0;
        uniform vec4 _Shine = vec4(0.0);
        uniform float _IsShiny = 0.0;

        #pragma switch _IsShiny

        vec4 shade()
        {
            vec4 c = texture(_MainTex, uv) * tint * _Color;
            c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.3, 0.59, 0.11))), _Grey);

        #ifdef _IsShiny_ON
            // A pixel is at the edge if the sprite is transparent a few pixels further.
            vec2 reach = 0.035 * vec2(1.0, float(textureSize(_MainTex, 0).x) / float(textureSize(_MainTex, 0).y));
            float inside = 1.0;
            for (int i = 0; i < 8; i++)
            {
                float turn = float(i) * 0.7854;
                inside = min(inside, texture(_MainTex, uv + reach * vec2(cos(turn), sin(turn))).a);
            }
            float light = pow(0.5 + 0.5 * sin((world.x - world.y) * 0.012 - _Time * 5.0), 3.0);
            c.rgb += _Shine.rgb * _Shine.a * (1.0 - inside) * light;
        #endif
            return c;
        }
        """);

    [Authored] WidgetTone _tone;
    [Authored] WidgetEdge _edge;
    [Authored] Color _edgeColor = Color.White;

    /// <summary>
    /// The first is created once and kept for later enablings; the second is read anew each time.
    /// </summary>
    Material? _worn, _before;

    public WidgetTone Tone
    {
        get => _tone;
        set
        {
            _tone = value;
            Apply();
        }
    }

    public WidgetEdge Edge
    {
        get => _edge;
        set
        {
            _edge = value;
            Apply();
        }
    }

    public Color EdgeColor
    {
        get => _edgeColor;
        set
        {
            _edgeColor = value;
            Apply();
        }
    }

    void Apply()
    {
        // Before the first enabling there is no material yet; the fields keep the values until
        // WhenEnabled calls this.
        if (_worn is null) return;
        _worn.SetFloat("_Grey", _tone == WidgetTone.Grey ? 1 : 0);
        _worn.SetFloat("_IsShiny", _edge == WidgetEdge.Shiny ? 1 : 0);
        _worn.SetColor("_Shine", _edge == WidgetEdge.Shiny ? _edgeColor : Color.Clear);
    }

    protected internal override void WhenEnabled()
    {
        if (!TryGetComponent<Graphic>(out var graphic)) return;
        // Must come before the assignment below, or disabling would restore the effect's own
        // material.
        _before = graphic.SharedMaterial;
        _worn ??= new(_shader, "WidgetEffect");
        Apply();
        graphic.SharedMaterial = _worn;
    }

    protected internal override void WhenDisabled()
    {
        if (TryGetComponent<Graphic>(out var graphic)) graphic.SharedMaterial = _before;
    }
}
