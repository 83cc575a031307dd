/*
 * These states set up the board of the guessing game. The first picks a row and stores its height
 * in the shared finish line data; the second needs that height to cut away the terrain below. The
 * count and the camera read the position of their actor as they enter, so it has to be in its
 * final place by then. Each of the first three finishes as soon as its work is done, while the
 * camera state keeps a routine running until exit.
 */
namespace Blastrix;

/// <summary>Moves the finish line to a random row of the terrain.</summary>
public class State_GuessEventRepositionFinishLine : MonoStateComponent
{
    /// <summary>Cells that are closer than this are in the same row.</summary>
    const float SameRow = 0.1f;

    [Authored, Resolved] DSGetter<DS_GuessEventFinishLine> _finishLine = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var line = _finishLine.Required;
        line.EnvironmentActor.InitializeIfNot();
        line.ChoosenTileYPos = FindRow(line);
        var position = Actor.transform.Position;
        // Aligns the lower edge of the line with that of the row, if both are positioned by their
        // centres. For a row at -10 with tile height 1 and line height 0.5, the result is -10.25,
        // and both edges are at -10.5.
        Actor.transform.Position = position with { Y = line.ChoosenTileYPos - line.TerrainTileHeight / 2 + line.FinishLineHeight / 2 };
        FinishIfNot();
    }

    /// <summary>Returns the row that is closest to the allowed heights if there is none between them.</summary>
    static float FindRow(DS_GuessEventFinishLine line)
    {
        List<float> rows = [], others = [];
        foreach (var tile in line.Tiles)
            foreach (var cell in tile.TerrainCells)
            {
                var y = cell.transform.Position.Y;
                var list = y > line.BottomMaxY && y < line.TopMaxY ? rows : others;
                // Each row is listed once, so a row with many cells is not more likely to be
                // drawn.
                if (!list.Exists(row => MathF.Abs(row - y) <= SameRow)) list.Add(y);
            }
        // The fallback is not random: with limits of -4 and -8 the middle is -6, so a row at -3
        // wins over one at -10. Terrain without any cells makes MinBy throw.
        return rows.Count > 0 ? rows[Chance.Range(0, rows.Count)] : others.MinBy(y => MathF.Abs(y - (line.TopMaxY + line.BottomMaxY) / 2));
    }
}

/// <summary>Removes all terrain below the finish line.</summary>
public class State_GuessEventRemoveUnnecessaryTiles : MonoStateComponent
{
    const float SameRow = 0.1f;

    [Authored, Resolved] DSGetter<DS_GuessEventFinishLine> _finishLine = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var line = _finishLine.Required;
        foreach (var tile in line.Tiles)
        {
            // FindAll returns a separate list, so cells can be removed from the original inside
            // the loop. The tolerance keeps cells of the chosen row that lie slightly lower: for a
            // row at -6, a cell at -6.05 stays.
            foreach (var cell in tile.TerrainCells.FindAll(cell => cell.transform.Position.Y < line.ChoosenTileYPos - SameRow))
            {
                Log.Info("destroyed tile is : " + cell.name);
                tile.TerrainCells.Remove(cell);
                Objects.Destroy(cell.sceneObject);
            }
            // The keys are positions in the cell list, which shift when cells are removed, so the
            // dictionary is rebuilt from 0.
            tile.TerrainCellDictionary.Clear();
            foreach (var (index, cell) in tile.TerrainCells.Index()) tile.TerrainCellDictionary[index] = cell;
        }
        // Begun after the removal, so that the environment starts with the trimmed lists.
        line.EnvironmentActor.BeginIfNot();
        FinishIfNot();
    }
}

/// <summary>Gives the unit the bomb of the game, and calculates how many of them reach the finish line.</summary>
public class State_GuessEventCalculateCorrectCount : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_GuessEventControl> _guessEventControl = new();
    /// <summary>Resolved on the unit.</summary>
    [Authored] DSGetter<NumericAttributeDataSet> _blastrixExplosionMultiplier = new();
    /// <summary>How deep a single bomb digs, as measured.</summary>
    public float DefaultBombDepthPerExplosion = 0.375f;

    protected override void OnEnter()
    {
        base.OnEnter();
        var (control, unit) = (_guessEventControl.Required, BRIXPlayerHelper_Blastrix.BlastrixActor!);
        control.ChoosenDefaultBombProvider = control.DefaultBomb;
        control.ChoosenBomb = control.DefaultBomb.GetDataSet<DS_DefaultBombProvider>().UsedBombKey;

        var multiplier = _blastrixExplosionMultiplier.GetDataSet(unit)!;
        // The measured depth is that of a single bomb, so any other multiplier would make the
        // count below wrong.
        multiplier.Current = 1;
        var blastrix = unit.GetDataSet<DS_Blastrix>();
        blastrix.DefaultBombProvider = control.ChoosenDefaultBombProvider;
        blastrix.SelectedBombKey = control.ChoosenBomb;

        // The depth is measured from height 0: an actor at -9 gives 9 / 0.375 = 24 bombs.
        control.CorrectExplosionCount = (MathF.Abs(Actor.transform.Position.Y) / DefaultBombDepthPerExplosion).RoundToInt();
        Log.Info($"calculatedCount: {control.CorrectExplosionCount} blastrixExplosionMultiplier: 1");
        FinishIfNot();
    }
}

/// <summary>Shows the whole column, with a ruler beside it until the unit starts.</summary>
public class State_GuessEventCamera : MonoStateComponent
{
    const float RulerWidth = 0.1f, ViewMargins = 2, GrowSeconds = 0.5f, HideSeconds = 0.25f;
    /// <summary>In a closer view, the depth beside a short column would be outside the window.</summary>
    const float MinHeight = 10;

    [Authored, Resolved] DSGetter<DS_MapLogic> _mapLogic = DSGetter<DS_MapLogic>.SingleGlobal();
    [Authored] EventField<CameraChangeArgs> _cameraChange = new();
    [Authored] CameraChangeArgs _changeArgs = new();
    [Authored] RigCamera _virtualCamera;
    [Authored] SpriteRenderer _rulerSprite;
    [Authored] WorldText _depthText;
    /// <summary>Show which parts of the depth are air.</summary>
    [Authored] SceneObject[] _air = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        // One unit is added at each end, which is why the ruler is shortened by the margins of 2.
        // With the unit at 0 and this actor straight below at -9, the view spans 11 units around
        // -4.5, and the ruler is 9 long.
        var (bottom, top) =
            (Actor.transform.Position - Vector3.UnitY, BRIXPlayerHelper_Blastrix.MovementTransform.Position + Vector3.UnitY);
        var (middle, distance) = ((bottom.Y + top.Y) / 2, Vector3.Distance(bottom, top));
        var halfView = float.DegreesToRadians(_virtualCamera.FieldOfView / 2);
        // Moves the camera back until half the height fills half the field of view: 11 units at 90
        // degrees need a distance of 5.5.
        _virtualCamera.transform.Position = new(0, middle, -(MathF.Max(distance, MinHeight) / 2) / MathF.Tan(halfView));
        _rulerSprite.transform.Position = _rulerSprite.transform.Position with { Y = middle };
        _depthText.Text = (distance * Metres.PerUnit).RoundToInt() + "m";
        StartRoutine(ShowRuler(distance - ViewMargins));
        UntilExit(StopAllRoutines);
    }

    IEnumerator ShowRuler(float length)
    {
        _depthText.sceneObject.SetActive(false);
        // The ruler has no length until the map has loaded and the camera has had a second to
        // move.
        _rulerSprite.Size = new(RulerWidth, 0);
        while (_mapLogic.Required.MapLoadingActive) yield return null;
        _cameraChange.Raise(Actor, _changeArgs);
        yield return Wait.Seconds(1);
        _depthText.sceneObject.SetActive(true);
        foreach (var part in _air) part.SetActive(true);
        for (var timer = new Timer(GrowSeconds); timer.IsRunning;)
        {
            timer.Tick();
            _rulerSprite.Size = new(RulerWidth, length * timer.Percentage);
            yield return null;
        }
        while (BrixGameStateProvider.PlayerInBase) yield return null;

        // The air marks vanish at once, while the label shrinks and the ruler fades over the same
        // quarter of a second.
        foreach (var part in _air) part.SetActive(false);
        _depthText.transform.ScaleTo(0, HideSeconds);
        for (var timer = new Timer(HideSeconds); timer.IsRunning;)
        {
            timer.Tick();
            _rulerSprite.Color = _rulerSprite.Color with { A = 1 - timer.Percentage };
            yield return null;
        }
    }
}
