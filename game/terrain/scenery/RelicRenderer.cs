namespace Blastrix;

/// <summary>A sprite that is part of a cell's rock: holes, dark edges and glowing edges affect it like the rock itself.</summary>
public class RelicRenderer : SpriteRenderer
{
    /// <summary>Real lamps would more than double its cost, so it only uses the daylight plus this amount for the unit's lamp.</summary>
    const float LampLight = 0.1f;
    const float FindRadius = 0.8f;

    static readonly int _lightId = PropertyId.Of("_RelicLight");
    static readonly PropertySet _values = new();
    static readonly List<Collider> _cells = [];
    static readonly QueryFilter _rock = new(BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround));

    /// <summary>Draws the cell after it has been cut, and contains the distance field of the holes.</summary>
    [Authored] RockRenderer _cutRock;

    public GroundKind? Kind { get; set; }

    /// <summary>Removes the relics behind a find at this position.</summary>
    public static void RemoveBehind(Vector2 find)
    {
        Physics.OverlapCircle(find, FindRadius, _rock, _cells);
        foreach (var cell in _cells)
        {
            var relic = cell.GetComponentInParent<IActor>()?.sceneObject.GetComponentInChildren<RelicRenderer>();
            if (relic?.enabled == true && Vector2.Distance(relic.Bounds.ClosestPoint(find.XYZ()).XY(), find) < FindRadius)
                relic.enabled = false;
        }
    }

    protected override void Draw(Batcher to, in Matrix4x4 toWorld, Camera camera)
    {
        if (Kind is null) return;
        var isCut = _cutRock.enabled && !_cutRock.IsWholeWithin(BoundsIn(toWorld));
        var material = isCut ? Kind.CutRelicMaterial : Kind.WholeRelicMaterial;
        if (SharedMaterial != material) SharedMaterial = material;
        var day = Lighting.DeepColor;
        material.SetVector(_lightId, new(day.R + LampLight, day.G + LampLight, day.B + LampLight, 1));
        _values.Clear();
        if (isCut) _cutRock.GetProperties(_values);
        SetProperties(_values);
        base.Draw(to, toWorld, camera);
    }
}
