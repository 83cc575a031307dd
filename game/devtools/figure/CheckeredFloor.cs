/*
 * Builds a chequered floor once, on creation, as one solid per tile on its own object.
 */
namespace Blastrix;

/// <summary>Lays square tiles in two colours over the ground, around its object.</summary>
public class CheckeredFloor : Component
{
    [Authored] int _columns = 11;
    [Authored] int _rows = 8;
    [Authored] float _tileSize = 2;
    [Authored] Paint _light = null!;
    [Authored] Paint _dark = null!;

    protected override void WhenCreated()
    {
        for (var column = 0; column < _columns; column++)
            for (var row = 0; row < _rows; row++)
            {
                var tile = sceneObject.AddComponent<Solid>();
                tile.Size = new(_tileSize, 0.2f, _tileSize);
                // Centres the grid: 11 columns of size 2 run from -10 to 10, 8 rows from -7 to 7.
                // Half the thickness down puts the top at height 0.
                tile.Center = new((column + 0.5f - _columns / 2f) * _tileSize, -0.1f, (row + 0.5f - _rows / 2f) * _tileSize);
                tile.Paint = (column + row) % 2 == 0 ? _light : _dark;
                tile.Ink = 0;
            }
    }
}
