namespace Blastrix;

/// <summary>Draws the uncut ground on the minimap, with one image for each row of equal neighbouring cells. Caves stay empty.</summary>
public class MiniMapGround : Component
{
    [Authored] MinimapTerrainCellInstance _cellBlueprint;
    /// <summary>Draws only this kind of ground, if set.</summary>
    [Authored] ItemKeyProvider? _onlyKind;
    readonly List<MinimapTerrainCellInstance> _strips = [];
    int _used;

    public void Draw(DS_MiniMapPanel panel, List<IActor> tiles)
    {
        ((RectTransform)transform).AnchoredPosition = panel.ToView(Vector2.Zero);
        _used = 0;
        foreach (var tile in tiles) DrawTile(panel, tile.GetDataSet<DS_TerrainTile>().CellInstantiateSetup);
        for (var i = _used; i < _strips.Count; i++) _strips[i].sceneObject.SetActive(false);
    }

    void DrawTile(DS_MiniMapPanel panel, TerrainTileInstantiateSetup setup)
    {
        var (origin, cells) = (setup.transform.Position.XY(), setup.InstantiateData);
        for (var i = 0; i < cells.Count; i++)
        {
            var first = cells[i];
            var area = Rect.FromCenter(origin + first.LocalPosition.XY(), first.Size);
            for (; i + 1 < cells.Count && Continues(cells[i], cells[i + 1]); i++) area.Width += first.Size.X;
            if (_onlyKind is not null && first.ItemKeyProvider != _onlyKind || !panel.CameraWorldBoundsRect.Overlaps(area)) continue;
            AddStrip(first.ItemKeyProvider, new(area.Min * panel.UIPositionMultiplier, area.Size * panel.UIPositionMultiplier));
        }
    }

    static bool Continues(TerrainTileInstantiateData cell, TerrainTileInstantiateData next) =>
        next.ItemKeyProvider == cell.ItemKeyProvider && next.Size == cell.Size
        && next.LocalPosition == cell.LocalPosition + Vector3.UnitX * cell.Size.X;

    void AddStrip(ItemKeyProvider kind, Rect area)
    {
        if (_used == _strips.Count)
            _strips.Add(Objects.Clone(_cellBlueprint.sceneObject, transform).GetComponent<MinimapTerrainCellInstance>()!);
        var strip = _strips[_used++];
        strip.sceneObject.SetActive(true);
        if (strip.ItemKeyProvider != kind) strip.SetItemKeyProvider(kind);
        strip.SetArea(area);
    }
}
