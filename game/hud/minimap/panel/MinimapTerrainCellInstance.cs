namespace Blastrix;

/// <summary>Shows the pattern of a kind of ground on an image, tiled in proportion to the image's size.</summary>
public class MinimapTerrainCellInstance : Component
{
    static readonly int _patternId = PropertyId.Of("_Pattern"), _tilingId = PropertyId.Of("_Tiling"), _offsetId = PropertyId.Of("_Offset");

    [Authored] DSGetter<DS_LoadableTextureOwner> _textureOwner = new();
    [Authored] Image _rawImage;
    /// <summary>Repeats of the pattern per canvas unit.</summary>
    [Authored] float _tileMultiplier = 0.1f;
    DS_LoadableTextureOwner? _requestedTextureOwner;
    Material? _material;
    Vector2 _cellTileMultiplier = Vector2.One;

    public ItemKeyProvider? ItemKeyProvider { get; private set; }
    Vector2 TilesPerUnit => _tileMultiplier * _cellTileMultiplier;

    protected override void WhenDisabled() => ReleaseTexture();
    protected override void WhenDestroyed() => Objects.Destroy(_material);

    public void SetItemKeyProvider(ItemKeyProvider itemKeyProvider)
    {
        ReleaseTexture();
        ItemKeyProvider = itemKeyProvider;
        _cellTileMultiplier = itemKeyProvider.GetDataSet<DS_TerrainCellItem>().MiniMapTileMultiplier;
        _requestedTextureOwner = _textureOwner.GetDataSet(itemKeyProvider.GetDefaultKeeperItemContext())!;
        OnTextureReceived(_requestedTextureOwner.CurrentTexture);
        _requestedTextureOwner.RequestTexture(OnTextureReceived);
    }

    public void SetSize(Vector2 size)
    {
        _rawImage.Rect.SizeDelta = size;
        _material = _rawImage.Material;
        SetTileMultiplier();
    }

    public void SetTileMultiplier() => _material?.SetVector(_tilingId, new(_rawImage.Rect.SizeDelta * TilesPerUnit, 0, 0));

    /// <summary>Places the image, and aligns its pattern with that of its neighbours.</summary>
    public void SetArea(Rect area)
    {
        _rawImage.Rect.AnchoredPosition = area.Center;
        SetSize(area.Size);
        _material!.SetVector(_offsetId, new(area.Min * TilesPerUnit, 0, 0));
    }

    void OnTextureReceived(Texture? texture) => (_material = _rawImage.Material).SetTexture(_patternId, texture);

    void ReleaseTexture()
    {
        _requestedTextureOwner?.RequestReleaseTexture(OnTextureReceived);
        (_requestedTextureOwner, ItemKeyProvider) = (null, null);
    }
}
