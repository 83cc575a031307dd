namespace Blastrix;

/// <summary>A kind of ground whose materials are generated from a seamless pattern and a few colours.</summary>
public class GroundKind : SOContext_TerrainCellItem
{
    const string PatternProperty = "_MainTex";
    const float RelicShare = 0.85f, MuralShare = 0.72f;
    const float MaxFossilTilt = 24;
    const int RelicTries = 40;
    /// <summary>
    /// How much smaller the last attempt is than the first: a small relic fits between the ore where a large one does not.
    /// </summary>
    const float RelicShrink = 0.35f;
    /// <summary>In square units, less than a piece of ore. A relic that would be covered more is omitted.</summary>
    const float MaxCover = 0.1f;
    /// <summary>The room for relics within a cell. It excludes the turf above, and the border to the next stratum below.</summary>
    static readonly Vector2 _relicRoom = new(5.4f, 4.3f), _muralRoom = new(6);

    [Authored] Shader _shader;
    /// <summary>Repeats across the world in its own size.</summary>
    [Authored] Sprite _pattern;
    /// <summary>A strip at the upper edge of each cell, such as turf.</summary>
    [Authored] Sprite? _top;
    /// <summary>The kind that starts near the lower edge of each cell, with a wavy border.</summary>
    [Authored] GroundKind? _below;
    /// <summary>The dark band around a hole; alpha is its strength. Dark ground needs a light colour.</summary>
    [Authored] Color _scorch = new(0.1f, 0.06f, 0.11f, 0.3f);
    /// <summary>The width of that band, as the value of the distance field at its end: 0.37 is the ink line, 0.95 the maximum.</summary>
    [Authored] float _scorchReach = 0.82f;
    [Authored] Color _dust;
    [Authored] Color _rubble;
    /// <summary>Drawn in front of and behind a find in this ground. Both are lit, so they work in daylight and in the dark.</summary>
    [Authored] LoadableReferenceHandlerMaterial _frontDecal = new(), _backDecal = new();
    /// <summary>How much its brightest colours glow by themselves, from 0 to 1, for lava, candles and stars.</summary>
    [Authored] float _glow;
    [Authored] Color _hollowTint = new(0.4f, 0.4f, 0.5f);
    /// <summary>The back wall shows the same pattern enlarged, to distinguish it from the rock in front.</summary>
    [Authored] float _hollowScale = 1.5f;
    /// <summary>False for open space, on which no shadow falls.</summary>
    [Authored] bool _hasBackWall = true;
    /// <summary>Grey sprites in the rock, tinted like its dust.</summary>
    [Authored] Sprite[] _fossils = [];
    /// <summary>Coloured sprites in the rock.</summary>
    [Authored] Sprite[] _relics = [];
    /// <summary>Sprites on the back wall.</summary>
    [Authored] Sprite[] _murals = [];
    /// <summary>Defaults to the dust's colour, shaded like the back wall.</summary>
    [Authored] Color? _muralTint;
    /// <summary>Tints the walls and arches of buildings in this ground, which are drawn in grey.</summary>
    [Authored] Color _masonry = Color.White;

    string? _key;

    public override string Key => _key ??= $"ItemType=Ground,ItemTypeCount={name}";
    public override string MinimizedKey => name;

    /// <summary>The material of the back wall behind holes in this ground.</summary>
    public Material HollowMaterial { get; private set; } = null!;
    public Material WholeRelicMaterial { get; private set; } = null!;
    public Material CutRelicMaterial { get; private set; } = null!;
    /// <summary>The same for the soft, the hard and the last kind of one stratum.</summary>
    public string Stratum => _pattern.name;
    /// <summary>True if the next stratum starts in its cells.</summary>
    public bool EndsStratum => _below is not null;
    /// <summary>True if its rock casts a shadow into holes and caves.</summary>
    public bool HasShadow => _hasBackWall && _below?._hasBackWall != false;
    /// <summary>True if its cells are at the surface.</summary>
    public bool IsSurface => _top is not null && !TerrainCell.DataSet!.HasFilter;
    public Color Masonry => _masonry;

    protected override void WhenCreated()
    {
        base.WhenCreated();
        var (cut, whole) = (MakeRock("Cut"), MakeRock("Whole"));
        cut.SetFloat("_IsDSpriteActive", 1);
        HollowMaterial = MakeMaterial("Hollow", _hollowScale);
        whole.Blend = HollowMaterial.Blend = Blend.Replace; // neither has transparent parts
        HollowMaterial.SetFloat("_IsHollow", 1);
        HollowMaterial.SetFloat("_HardFrom", 0);
        HollowMaterial.SetColor("_HollowTint", _hollowTint);
        HollowMaterial.SetColor("_BelowHollowTint", (_below ?? this)._hollowTint);
        (WholeRelicMaterial, CutRelicMaterial) = (MakeRelic("WholeRelic"), MakeRelic("CutRelic"));
        CutRelicMaterial.SetFloat("_IsDSpriteActive", 1);

        var cell = TerrainCell.DataSet!;
        (cell.ActiveMaterial, cell.DeactiveMaterial, cell.StaticCellMaterial) = (cut, whole, whole);
        (cell.RepresentedColor, cell.SpawnedRockColor) = (_dust, _rubble);
        if (_frontDecal.RuntimeKeyIsValid() && TerrainCellDecalMaterial.DataSet is { } decals)
        {
            decals.FrontDecalMaterials = decals.FrontDecalMaterials_NoDaylight = [_frontDecal];
            decals.BackDecalMaterials = decals.BackDecalMaterials_NoDaylight = [_backDecal];
        }
        DestructibleTexture.DataSet!.Assign(_pattern.Texture, PatternProperty, cut, whole);
        StaticTexture.DataSet!.Assign(_pattern.Texture, PatternProperty, whole);
    }

    /// <summary>
    /// Returns the relic in the cell with this centre, at the position where it is least covered. Hard rock has none, so that players
    /// recognize it at a glance.
    /// </summary>
    /// <param name="coverOver">
    /// Returns the area that ore and finds cover in a rectangle; null if the untouched map has no solid rock there.
    /// </param>
    public Ornament? RelicAt(Vector2 cell, Func<Rect, float?>? coverOver = null)
    {
        if (TerrainCell.DataSet!.HasFilter) return null;
        var dice = new CellDice(cell, seed: 1);
        if (dice.Pick(_fossils.Length + _relics.Length, RelicShare) is not { } index) return null;
        var (sprite, tint, mostTilt) = index < _fossils.Length ? (_fossils[index], _dust, MaxFossilTilt)
            : (_relics[index - _fossils.Length], Color.White, 0);
        Ornament? best = null;
        var least = MaxCover;
        for (var tries = 0; tries < RelicTries && least > 0; tries++)
        {
            var relic = Ornament.Place(sprite, tint, cell, _relicRoom, ref dice, mostTilt, 1 - RelicShrink * tries / RelicTries);
            var cover = coverOver is null ? 0 : coverOver(relic.Area);
            if (cover < least) (best, least) = (relic, cover.Value);
        }
        return best;
    }

    /// <summary>Returns the mural on the back wall of the cell with this centre.</summary>
    public Ornament? MuralAt(Vector2 cell)
    {
        var dice = new CellDice(cell, seed: 2);
        if (EndsStratum || dice.Pick(_murals.Length, MuralShare) is not { } index) return null;
        return Ornament.Place(_murals[index], _muralTint ?? _dust * _hollowTint, cell, _muralRoom, ref dice);
    }

    Material MakeRelic(string role)
    {
        var material = new Material(_shader, role + name);
        material.SetFloat("_IsRelic", 1);
        material.SetFloat("_Glow", _glow);
        material.SetColor("_Scorch", _scorch);
        material.SetFloat("_ScorchReach", _scorchReach);
        return material;
    }

    Material MakeRock(string role)
    {
        var material = MakeMaterial(role, 1);
        material.SetColor("_Scorch", _scorch);
        material.SetFloat("_ScorchReach", _scorchReach);
        if (_below is { _hasBackWall: false }) material.SetFloat("_IsBelowOpen", 1);
        if (_top is null) return material;
        material.SetTexture("_TopTex", _top.Texture);
        material.SetFloat("_TopHeight", _top.Area.Height);
        if (TerrainCell.DataSet!.HasFilter) material.SetColor("_TopTint", _dust);
        return material;
    }

    Material MakeMaterial(string role, float scale)
    {
        var material = new Material(_shader, role + name) { MainTexture = _pattern.Texture };
        material.SetVector("_PatternSize", new(_pattern.Area.Size * scale, 0, 0));
        material.SetFloat("_Glow", _glow);
        if (_below is null) return material;
        material.SetFloat("_BelowGlow", _below._glow);
        material.SetTexture("_BelowTex", _below._pattern.Texture);
        material.SetVector("_BelowSize", new(_below._pattern.Area.Size * scale, 0, 0));
        return material;
    }
}

/// <summary>
/// Gives a cell's rock, its back wall and their ornaments the look of its kind, so that one blueprint works for all kinds.
/// </summary>
public class State_ApplyGroundKindLook : DestructibleState
{
    /// <summary>Test points of a relic, as shares of its size. Few sprites fill their corners.</summary>
    static readonly Vector2[] _samples =
        [new(0.5f, 0.5f), new(0.15f, 0.2f), new(0.85f, 0.2f), new(0.15f, 0.8f), new(0.85f, 0.8f), new(0.5f, 0.05f), new(0.5f, 0.95f)];

    const float CellSize = 6;
    /// <summary>The part of a relic that ore must not cover, as a share of its width and height.</summary>
    const float PictureShare = 0.8f;
    static readonly List<Rect> _things = [];

    [Authored] Renderer _whole;
    [Authored] HollowWall _hollow;
    [Authored] RelicRenderer _relic;
    [Authored] RimShadowRenderer[] _shadows = [];
    [Authored, Resolved(Optional = true)] DSGetter<DS_MapHollows> _hollows = DSGetter<DS_MapHollows>.SingleGlobal();

    protected override void OnEnter()
    {
        base.OnEnter();
        if (Cell.ItemKeyProvider is not GroundKind kind) return;
        _whole.SharedMaterial = kind.TerrainCell.DataSet!.StaticCellMaterial;
        _hollow.SharedMaterial = kind.HollowMaterial;
        _relic.Kind = kind;
        foreach (var shadow in _shadows) (shadow.enabled, shadow.HasTopBorder) = (kind.HasShadow, !kind.IsSurface);
        _relic.enabled = false;
        _hollow.Mural = kind.MuralAt(Centre);
        // The ore of a new map is placed later in the same frame.
        RegisterUpdate(UpdateMode.Update, ShowRelic);
    }

    Vector2 Centre => _whole.transform.Position.XY();

    void ShowRelic()
    {
        UnregisterUpdate(UpdateMode.Update, ShowRelic);
        _things.Clear();
        GlobalDataSets.TryGetDataSet<DS_TerrainSpawnedResourcesGlobal>()?.FindSpacing.FindWithin(Rect.FromCenter(Centre, new(CellSize)),
            _things);
        Ornament.Show(_relic.Kind!.RelicAt(Centre, CoverOver), _relic);
    }

    float? CoverOver(Rect area)
    {
        if (_hollows.Data?.IsRock(area, _samples) == false) return null;
        var cover = 0f;
        area = Rect.FromCenter(area.Center, area.Size * PictureShare);
        foreach (var thing in _things)
        {
            var shared = Vector2.Max(Vector2.Min(area.Max, thing.Max) - Vector2.Max(area.Min, thing.Min), Vector2.Zero);
            cover += shared.X * shared.Y;
        }
        return cover;
    }
}
