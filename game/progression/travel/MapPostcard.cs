namespace Blastrix;

/// <summary>Shows a map's picture, name and tagline.</summary>
public class MapPostcard : Component
{
    [Authored] Image _picture;
    [Authored] Label[] _names = [];
    [Authored] Label[] _taglines = [];

    public void Show(ItemKeyProvider map)
    {
        var item = map.GetDataSet<DS_MapItem>();
        _picture.Sprite = item.Vista;
        _names.Write(map.TryGetDataSet<StringVar>(out var name) ? name.Value ?? "" : "");
        _taglines.Write(item.Tagline);
    }
}
