namespace Engine;

/// <summary>A named style for labels. Sizes are in canvas units.</summary>
public sealed class TextStyle : DataAsset, IPreset
{
    public float FontSize = 48;
    public FontWeight Weight = FontWeight.SemiBold;
    public FontStyle FontStyle = FontStyle.Bold;
    public Color Color = Color.White;
    public float Outline;
    public Color OutlineColor = new Color32(0x24, 0x1a, 0x2e);
    public float LineSpacing = 1;

    void IPreset.ApplyTo(object owner)
    {
        if (owner is Label label) label.Style = this;
    }
}
