/*
 * Builds a shuffled puzzle with GearGrid, clones a block for each cell and keeps the gears
 * turning. InitializeGame must come first, since the other methods work on the grid and the gears
 * that it creates. A click or key goes through TryMoveBlock, which asks the tutorial first and
 * then swaps the block with the gap. CheckConnections spreads power from the source cell and
 * stores a depth in each driven gear; the directions and the win are derived from these depths.
 * The completion events are raised in OnExit, and only for a solved puzzle.
 */
namespace Blastrix;

/// <summary>
/// A sliding puzzle with gears: one gear beside the board turns all that are connected to it, and must drive another one on the other side.
/// </summary>
public class GearMatchController : MonoStateComponent
{
    /// <summary>
    /// With the default places, the source cell (0, 0) and the target cell (3, 3) are six steps
    /// apart, so the way between them already takes all 7 gears.
    /// </summary>
    public int GridSize = 4, TotalGears = 7;
    /// <summary>In cells per second.</summary>
    public float GridMoveSpeed = 5;
    /// <summary>From 0 to 10. The board is shuffled by <see cref="MinShuffleMoves"/> to <see cref="MaxShuffleMoves"/>.</summary>
    public int Difficulty = 5;
    public int MinShuffleMoves = 10, MaxShuffleMoves = 100;
    /// <summary>The number of gears that turn at the start.</summary>
    public int StartCompletedGearCount = 1;
    public bool SourceClockwise = true;
    /// <summary>In degrees per second.</summary>
    public float GearRotationSpeed = 100;
    /// <summary>Turns every other gear by this angle, so that their teeth mesh.</summary>
    public float GearSyncOffset = 20;
    /// <summary>The places beside the board, which are numbered clockwise from the lower left.</summary>
    public int SourceGearEdgeIndex, TargetGearEdgeIndex = 8;
    public bool EnableTutorial = true;
    public GearMatchTutorial? Tutorial;
    public AudioClipData[] MoveBoxSounds = [], GearPoweredSounds = [], PuzzleSolvedSounds = [];
    public RectTransform GameBoardPanel;
    /// <summary>Covers the board, for its gears.</summary>
    public RectTransform GearLayer;
    public Block BlockBlueprint;
    public ExternalGear ExternalGearBlueprint;
    public SceneObject EnergyDeactivated, EnergyActive;
    public Button CompletedButton, CompletedDeactivated;
    public EventField CompletedEvent = new(), CompletedActorContext = new();

    /// <summary>
    /// Indexed by [x, y]. Once filled, it holds a block for every cell, even for the gap, and each
    /// block's x and y must equal its index here.
    /// </summary>
    Block[,] _grid = new Block[0, 0];
    Block _emptyBlock = null!;
    ExternalGear _sourceGear = null!, _targetGear = null!;
    float _blockSize, _sourceAngle;
    /// <summary>
    /// Two flags, because the gears may turn after the tutorial's intro, while moves stay locked
    /// until its end.
    /// </summary>
    bool _inputLocked, _rotationEnabled;

    /// <summary>Whether the puzzle has been solved.</summary>
    public bool IsGameOver { get; private set; }

    /// <summary>
    /// Difficulty 5 with the default limits gives 10 + 90 * 0.5 = 55 moves. The clamp keeps a
    /// difficulty outside 0 to 10 within the two limits.
    /// </summary>
    int ShuffleMoves => (int)MathF.Round(MinShuffleMoves + (MaxShuffleMoves - MinShuffleMoves) * Math.Clamp(Difficulty / 10f, 0, 1));

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.Update, TurnGears);
        RegisterUpdate(UpdateMode.Update, MoveByKeys);
        InitializeGame();
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        Tutorial?.Stop();
        if (!IsGameOver) return;
        Log.Info("Puzzle completed on exit.");
        CompletedEvent.Raise(null);
        CompletedActorContext.Raise(Actor);
    }

    /// <summary>
    /// Input and rotation stay off until StartTutorialSequence or the tutorial's callbacks release
    /// them. The outer gears must exist before CheckConnections, which sets the power of the target
    /// gear.
    /// </summary>
    public void InitializeGame()
    {
        (IsGameOver, _inputLocked, _rotationEnabled, _sourceAngle) = (false, true, false, 0);
        ClearBoard();
        _blockSize = GameBoardPanel.Size.X / GridSize;
        var puzzle = new GearGrid(GridSize, GetAdjacentGridCell(SourceGearEdgeIndex), GetAdjacentGridCell(TargetGearEdgeIndex), TotalGears);
        // The number of connected gears can differ from the wanted one if all attempts fail, but
        // the board is never solved here, so the first CheckConnections does not end the game.
        puzzle.ShuffleAndValidate(ShuffleMoves, StartCompletedGearCount);

        SpawnExternalGears();
        for (var y = 0; y < GridSize; y++)
            for (var x = 0; x < GridSize; x++)
            {
                var block = _grid[x, y] = Objects.Clone(BlockBlueprint, GameBoardPanel);
                block.Init(x, y, puzzle[x, y] == GearGrid.Gear, puzzle[x, y] == GearGrid.Empty, this, _blockSize);
                if (block.isEmpty) _emptyBlock = block;
            }
        ToggleEnergyVisuals(isPuzzleSolved: false);
        CheckConnections();
        StartTutorialSequence();
    }

    void ClearBoard()
    {
        foreach (var block in GameBoardPanel.Children) block.sceneObject.Destroy();
        foreach (var gear in GearLayer.Children) gear.sceneObject.Destroy();
        _grid = new Block[GridSize, GridSize];
    }

    void SpawnExternalGears()
    {
        _sourceGear = SpawnExternalGear(SourceGearEdgeIndex, isSource: true);
        _targetGear = SpawnExternalGear(TargetGearEdgeIndex, isSource: false);
    }

    ExternalGear SpawnExternalGear(int edgeIndex, bool isSource)
    {
        var gear = Objects.Clone(ExternalGearBlueprint, GearLayer);
        gear.Init(isSource, _blockSize, SourceClockwise, GearRotationSpeed, GearSyncOffset);
        gear.SetPosition(GetExternalGearPosition(edgeIndex));
        return gear;
    }

    /// <summary>Returns the cell beside a place at the edge.</summary>
    Vector2Int GetAdjacentGridCell(int edgeIndex)
    {
        // With 4 cells on each side, place 5 is side 1, index 1, which gives cell (1, 3). A corner
        // cell belongs to two places: 3 and 4 both give (0, 3). Numbers out of range count as the
        // first or last place.
        var (side, index) = Math.DivRem(Math.Clamp(edgeIndex, 0, 4 * GridSize - 1), GridSize);
        var last = GridSize - 1;
        return side switch { 0 => new(0, index), 1 => new(index, last), 2 => new(last, last - index), _ => new(last - index, 0) };
    }

    Vector2 GetExternalGearPosition(int edgeIndex)
    {
        var cell = GetAdjacentGridCell(edgeIndex);
        var outwards = (Math.Clamp(edgeIndex, 0, 4 * GridSize - 1) / GridSize) switch
        {
            0 => -Vector2.UnitX,
            1 => Vector2.UnitY,
            2 => Vector2.UnitX,
            _ => -Vector2.UnitY
        };
        // Half a cell leads to the centre of the cell, and one whole cell more leads off the
        // board. Place 0 with a block size of 100 gives (-50, 50).
        return _blockSize * (new Vector2(cell.X + 0.5f, cell.Y + 0.5f) + outwards);
    }

    void StartTutorialSequence()
    {
        if (!EnableTutorial || Tutorial is null)
        {
            (_inputLocked, _rotationEnabled) = (false, true);
            return;
        }
        Tutorial.Initialize(_sourceGear, _targetGear, _emptyBlock, GetMovableBlocks, _blockSize);
        Tutorial.OnIntroComplete = () => _rotationEnabled = true;
        Tutorial.OnTutorialComplete = () => _inputLocked = false;
        Tutorial.StartTutorial();
    }

    Block[] GetMovableBlocks() => [.. GearGrid.Neighbors.Select(step => new Vector2Int(_emptyBlock.x + step.X, _emptyBlock.y + step.Y))
        .Where(cell => cell.X >= 0 && cell.X < GridSize && cell.Y >= 0 && cell.Y < GridSize).Select(cell => _grid[cell.X, cell.Y])];

    /// <summary>A key moves the block that can slide in its direction.</summary>
    void MoveByKeys()
    {
        if (BoardKeys.GetPressedStep() is not { } step) return;
        // The block lies on the opposite side of the gap: with the gap at (2, 1) and the step (1,
        // 0), block (1, 1) slides to the right.
        var (x, y) = (_emptyBlock.x - step.X, _emptyBlock.y - step.Y);
        if (x >= 0 && x < GridSize && y >= 0 && y < GridSize) TryMoveBlock(_grid[x, y]);
    }

    public void TryMoveBlock(Block clickedBlock)
    {
        if (IsGameOver) return;
        if (EnableTutorial && Tutorial is { IsComplete: false })
        {
            // A click on the hinted block completes the tutorial, which clears _inputLocked at
            // once through OnTutorialComplete, so the same click also moves the block. Other
            // clicks end here.
            Tutorial.OnBlockClicked(clickedBlock);
            if (!Tutorial.IsComplete) return;
        }
        if (_inputLocked || !GearGrid.IsAdjacent(clickedBlock.x, clickedBlock.y, _emptyBlock.x, _emptyBlock.y)) return;
        PlayRandomSound(MoveBoxSounds);
        SwapBlocks(clickedBlock, _emptyBlock);
    }

    /// <summary>
    /// The grid is written first, because it is indexed with the old coordinates. Each tuple reads
    /// its right side before it writes, so nothing is lost in the exchange.
    /// </summary>
    void SwapBlocks(Block a, Block b)
    {
        (_grid[a.x, a.y], _grid[b.x, b.y]) = (b, a);
        (a.x, a.y, b.x, b.y) = (b.x, b.y, a.x, a.y);
        a.UpdatePosition(animate: true);
        b.UpdatePosition(animate: true);
    }

    /// <summary>Finds out which gears are connected to the source, and whether the puzzle is solved. Called after each move.</summary>
    public void CheckConnections()
    {
        if (IsGameOver) return;
        var wasPowered = new HashSet<Block>();
        foreach (var block in _grid)
        {
            // Remembered before the reset, so that the sound below only plays if a gear has gained
            // power in this check.
            if (block.isPowered) wasPowered.Add(block);
            (block.isPowered, block.chainDepth) = (false, -1);
        }
        PropagateWithDepth(GetAdjacentGridCell(SourceGearEdgeIndex));

        var isAnyNew = false;
        foreach (var block in _grid)
        {
            block.ShowPower();
            isAnyNew |= block.isPowered && !wasPowered.Contains(block);
        }
        if (isAnyNew) PlayRandomSound(GearPoweredSounds);

        _targetGear.SetPowered(GetTargetChainDepth() > 0);
        if (!_targetGear.IsPowered) return;
        PlayRandomSound(PuzzleSolvedSounds);
        // From now on, moves and checks return early, but TurnGears goes on, so the solved chain
        // keeps turning.
        IsGameOver = true;
        ToggleEnergyVisuals(isPuzzleSolved: true);
    }

    /// <summary>
    /// Searches breadth-first. The source gear counts as depth 0, so the cell beside it gets 1. The
    /// blocks must have been reset before, because Power skips gears that already have power, which
    /// also lets each gear enter the queue only once. On a grid, all ways between two cells are
    /// either even or odd in length, so a loop of gears never demands two directions of one gear.
    /// </summary>
    void PropagateWithDepth(Vector2Int start)
    {
        Queue<Block> open = [];
        Power(start.X, start.Y, 1);
        while (open.TryDequeue(out var block))
            foreach (var step in GearGrid.Neighbors) Power(block.x + step.X, block.y + step.Y, block.chainDepth + 1);

        void Power(int x, int y, int depth)
        {
            if (x < 0 || x >= GridSize || y < 0 || y >= GridSize || _grid[x, y] is not { isGear: true, isPowered: false } gear) return;
            (gear.isPowered, gear.chainDepth) = (true, depth);
            open.Enqueue(gear);
        }
    }

    /// <summary>Returns -1 if the target gear is not driven.</summary>
    int GetTargetChainDepth()
    {
        var cell = GetAdjacentGridCell(TargetGearEdgeIndex);
        return _grid[cell.X, cell.Y] is { isPowered: true } last ? last.chainDepth + 1 : -1;
    }

    void TurnGears()
    {
        if (!_rotationEnabled) return;
        _sourceAngle = (_sourceAngle + (SourceClockwise ? -1 : 1) * GearRotationSpeed * Clock.PanelDelta) % 360;
        _sourceGear.SyncRotation(_sourceAngle, 0);
        foreach (var block in _grid) block.SyncRotation(_sourceAngle, SourceClockwise, GearSyncOffset);
        _targetGear.SyncRotation(_sourceAngle, GetTargetChainDepth());
    }

    /// <summary>Returns the angle of a gear in a chain. Neighbours turn in opposite directions.</summary>
    public static float AngleInChain(float sourceAngle, int depth, bool isClockwise, float syncOffset)
    {
        // Compared with 0, because -1 % 2 is -1. With a clockwise source at -30 and an offset of
        // 20, depth 1 gets 20 + 30 = 50, and depth 2 gets -30 again.
        var isOdd = depth % 2 != 0;
        return (isOdd ? syncOffset : 0) + (isOdd != isClockwise ? sourceAngle : -sourceAngle);
    }

    void ToggleEnergyVisuals(bool isPuzzleSolved)
    {
        EnergyDeactivated.SetActive(!isPuzzleSolved);
        EnergyActive.SetActive(isPuzzleSolved);
        CompletedButton.sceneObject.SetActive(isPuzzleSolved);
        CompletedDeactivated.sceneObject.SetActive(!isPuzzleSolved);
        if (isPuzzleSolved) CompletedButton.transform.PunchScale(new(0.2f), 0.5f, vibrato: 10, elasticity: 1);
    }

    static void PlayRandomSound(AudioClipData[] clips)
    {
        if (AudioClipData.AnyOf(clips) is { } picked) PlaySoundExtension.Play(picked.AudioClip, picked.Volume);
    }
}
