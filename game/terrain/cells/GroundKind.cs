namespace Blastrix;

/// <summary>A kind of ground that makes its materials from a seamless pattern and a few colours.</summary>
public class GroundKind : SOContext_TerrainCellItem
{
    const string PatternProperty = "_MainTex";
    /// <summary>The back wall shows the same pattern larger, so that it does not look like the rock in front of it.</summary>
    const float HollowScale = 1.5f;

    [Authored] Shader _shader = null!;
    /// <summary>Repeats at its own size across the world.</summary>
    [Authored] Sprite _pattern = null!;
    /// <summary>A strip along the upper edge of each cell, such as turf.</summary>
    [Authored] Sprite? _top;
    /// <summary>The kind that begins, with a wavy border, near the lower edge of each cell.</summary>
    [Authored] GroundKind? _below;
    /// <summary>The band around a hole; alpha is its strength. Dark ground needs a pale one.</summary>
    [Authored] Color _scorch = new(0.1f, 0.06f, 0.11f, 0.3f);
    [Authored] Color _dust;
    [Authored] Color _rubble;

    string? key;

    public override string Key => key ??= $"ItemType=Ground,ItemTypeCount={name}";
    public override string MinimizedKey => name;

    /// <summary>The back wall of what has been dug out of this kind.</summary>
    public Material HollowMaterial { get; private set; } = null!;

    protected override void WhenCreated()
    {
        base.WhenCreated();
        var (cut, whole) = (MakeRock("Cut"), MakeRock("Whole"));
        cut.SetFloat("_IsDSpriteActive", 1);
        HollowMaterial = MakeMaterial("Hollow", HollowScale);
        HollowMaterial.SetFloat("_IsHollow", 1);

        var cell = TerrainCell.DataSet!;
        (cell.ActiveMaterial, cell.DeactiveMaterial, cell.StaticCellMaterial) = (cut, whole, whole);
        (cell.RepresentedColor, cell.SpawnedRockColor) = (_dust, _rubble);
        DestructibleTexture.DataSet!.Assign(_pattern.Texture, PatternProperty, cut, whole);
        StaticTexture.DataSet!.Assign(_pattern.Texture, PatternProperty, whole);
    }

    Material MakeRock(string role)
    {
        var material = MakeMaterial(role, 1);
        material.SetColor("_Scorch", _scorch);
        if (_top is null) return material;
        material.SetTexture("_TopTex", _top.Texture);
        material.SetFloat("_TopHeight", _top.Area.Height);
        return material;
    }

    Material MakeMaterial(string role, float scale)
    {
        var material = new Material(_shader, role + name) { MainTexture = _pattern.Texture };
        material.SetVector("_PatternSize", new(_pattern.Area.Size * scale, 0, 0));
        if (_below is null) return material;
        material.SetTexture("_BelowTex", _below._pattern.Texture);
        material.SetVector("_BelowSize", new(_below._pattern.Area.Size * scale, 0, 0));
        return material;
    }
}

/// <summary>Gives a cell's whole rock and its hollow the materials of its kind, so that one blueprint serves all kinds.</summary>
public class State_ApplyGroundKindLook : DestructibleState
{
    [Authored] Renderer _whole = null!;
    [Authored] Renderer _hollow = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (Cell.ItemKeyProvider is not GroundKind kind) return;
        _whole.SharedMaterial = kind.TerrainCell.DataSet!.StaticCellMaterial;
        _hollow.SharedMaterial = kind.HollowMaterial;
    }
}
