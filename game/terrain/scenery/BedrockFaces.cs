namespace Blastrix;

/// <summary>Adds faces to the rows of bedrock that come out of a map's walls, which hide the square cells.</summary>
public class BedrockFaces : Component
{
    /// <summary>The letter of bedrock in the tile's rows.</summary>
    [Authored] string _letter = "X";
    /// <summary>Drawn for a row at the left wall, and mirrored at the right one.</summary>
    [Authored] SceneObject _face;
    [Authored] int _cellsOfFace = 3;

    protected override void WhenStarted()
    {
        var tile = GetComponent<TerrainTileInstantiateSetup>()!;
        if (tile.Setup.Find(cells => cells.Letter.Contains(_letter)) is not { Size: var size }) return;
        var row = string.Concat(Enumerable.Repeat(_letter, _cellsOfFace));
        for (var y = 0; y < tile.Rows.Length; y++)
        {
            // The walls and the floor of the map have faces of their own.
            if (tile.Rows[y].All(letter => _letter.Contains(letter))) continue;
            var middle = size * new Vector2((tile.Rows[y].Length - _cellsOfFace) / 2f, (tile.Rows.Length - 1) / 2f - y);
            if (tile.Rows[y].StartsWith(row)) Show(middle with { X = -middle.X }, 1);
            if (tile.Rows[y].EndsWith(row)) Show(middle, -1);
        }
    }

    void Show(Vector2 place, float side)
    {
        var face = Objects.Clone(_face, transform);
        face.transform.LocalPosition = place.XYZ();
        face.transform.LocalScale = new(side, 1, 1);
    }
}
