/*
 * Entering the state runs Sequence, which waits for the intro, shows the tutorial once and calls
 * InitializeGame. From then on clicks and AiTurnRoutine take turns: each goes through Place, which
 * updates board and cell, and IsDecided, which ends the game or refreshes the warnings. Two flags,
 * _isPlayerTurn and _isGameOver, decide whether a click counts. The delays are routines, so
 * StopAllRoutines cancels whatever is pending on a restart or exit.
 */
namespace Blastrix;

/// <summary>
/// A game of several in a row against an opponent, who is played by <see cref="TicTacToeBoard"/>. Reports a win when the state exits.
/// </summary>
public class TicTacToeController : MonoStateComponent
{
    public enum GameResult { PlayerWin = 0, AiWin = 1, Draw = 2 }

    const string TutorialShown = "ticTacTutComplete";
    const float IntroSeconds = 3.5f, TutorialSeconds = 5, ThinkingSeconds = 0.5f, PanelDelay = 1.1f;

    public int GridSizeX = 5, GridSizeY = 8, WinConditionCount = 5;
    public Vector2 Spacing = new(15, 10);
    public Padding CellPadding;
    public bool PlayerStarts = true;
    /// <summary>See <see cref="TicTacToeBoard.GetBestMove"/>.</summary>
    public int Difficulty = 5;
    public RectTransform GameBoardPanel;
    public TicTacToeCell CellBlueprint;
    public SceneObject? WinPanel, LosePanel, DrawPanel, TutorialPanel;
    public Button? ResetButton;
    public Button[] RetryButtons = [];
    public AudioSource? AudioSource;
    public AudioClip? PlayerMoveClip, AiMoveClip, WinClip, LoseClip, DrawClip, NearWinClip;
    public EventField CompletedEvent = new();

    readonly List<Vector2Int> _winningCells = [];
    TicTacToeBoard _board = null!;
    TicTacToeCell[,] _grid = new TicTacToeCell[0, 0];
    /// <summary>The cell that the arrow keys have selected, as long as the game runs.</summary>
    TicTacToeCell? _selected;
    /// <summary>
    /// The game counts as over until InitializeGame has run, so clicks during the intro are
    /// ignored.
    /// </summary>
    bool _isPlayerTurn, _isGameOver = true, _gameWin;

    protected override void OnEnter()
    {
        base.OnEnter();
        (_isGameOver, _gameWin) = (true, false);
        foreach (var button in RetryButtons) button.Clicked += OnRetryClicked;
        ResetButton?.Clicked += ResetGame;
        // Without this, a second entry would subscribe the handlers twice and one click would
        // restart the game twice.
        UntilExit(() =>
        {
            foreach (var button in RetryButtons) button.Clicked -= OnRetryClicked;
            ResetButton?.Clicked -= ResetGame;
        });
        RegisterUpdate(UpdateMode.Update, SelectByKeys);
        StartRoutine(Sequence());
    }

    protected override void OnExit()
    {
        // Comes before hiding the panels, since a pending ShowPanelDelayed could open one again.
        StopAllRoutines();
        HideResults();
        TutorialPanel?.SetActive(false);
        _isGameOver = true;
        // Only the latest game counts: a retry after a win clears _gameWin, so leaving during the
        // new game raises nothing.
        if (_gameWin) CompletedEvent.Raise(null);
        base.OnExit();
    }

    IEnumerator Sequence()
    {
        yield return Wait.Seconds(IntroSeconds);
        if (!Preferences.Has(TutorialShown))
        {
            // Stored before the panel opens, so leaving halfway through still counts as having
            // seen it.
            Preferences.Set(TutorialShown, "true");
            TutorialPanel?.SetActive(true);
            yield return Wait.Seconds(TutorialSeconds);
            TutorialPanel?.SetActive(false);
        }
        InitializeGame();
    }

    public void ResetGame() => InitializeGame();
    public void OnRetryClicked() => InitializeGame();

    /// <summary>Starts a new game. The opponent's move and the result of the old one are cancelled.</summary>
    public void InitializeGame()
    {
        // Also ends Sequence if reset is pressed during the intro or tutorial, which is why the
        // tutorial panel is hidden below. When Sequence itself calls this, it is at its last step
        // and loses nothing.
        StopAllRoutines();
        HideResults();
        TutorialPanel?.SetActive(false);
        ClearBoard();
        SpawnGrid(CalculateCellSize());
        (_gameWin, _isGameOver, _isPlayerTurn) = (false, false, PlayerStarts);
        _winningCells.Clear();
        // Needs the grid that SpawnGrid has just filled. Integer division picks (2, 4) on a board
        // of 5 by 8.
        Select(_grid[GridSizeX / 2, GridSizeY / 2]);
        if (!PlayerStarts) StartRoutine(AiTurnRoutine());
    }

    void HideResults()
    {
        WinPanel?.SetActive(false);
        LosePanel?.SetActive(false);
        DrawPanel?.SetActive(false);
    }

    void ClearBoard()
    {
        _selected = null;
        foreach (var left in GameBoardPanel.Children) left.sceneObject.Destroy();
        _board = new(GridSizeX, GridSizeY, WinConditionCount);
        _grid = new TicTacToeCell[GridSizeX, GridSizeY];
    }

    float CalculateCellSize()
    {
        // There is one gap fewer than cells. A panel 600 wide with 20 of padding on each side,
        // spacing 15 and 5 columns leaves 600 - 40 - 60 = 500, so 100 per cell. The smaller of the
        // two results keeps cells square and fits both directions.
        var free = GameBoardPanel.Size - new Vector2(CellPadding.Left + CellPadding.Right, CellPadding.Top + CellPadding.Bottom)
            - Spacing * new Vector2(GridSizeX - 1, GridSizeY - 1);
        return Math.Min(free.X / GridSizeX, free.Y / GridSizeY);
    }

    void SpawnGrid(float cellSize)
    {
        for (var y = 0; y < GridSizeY; y++)
            for (var x = 0; x < GridSizeX; x++)
            {
                var cell = _grid[x, y] = Objects.Clone(CellBlueprint, GameBoardPanel);
                cell.Init(x, y, this);
                var rect = (RectTransform)cell.transform;
                rect.SetAnchors(Vector2.Zero, Vector2.Zero);
                rect.Pivot = Vector2.Zero;
                rect.SizeDelta = new(cellSize);
                // Measured from the bottom left corner, so y grows upwards like the steps of
                // BoardKeys. With cells of 100 and spacing 15, column 2 starts 230 right of the
                // padding.
                rect.AnchoredPosition = new Vector2(CellPadding.Left, CellPadding.Bottom)
                    + new Vector2(x, y) * (new Vector2(cellSize) + Spacing);
            }
    }

    void SelectByKeys()
    {
        // Nothing is selected before the first game or after the end of one, so the keys do
        // nothing then.
        if (_selected is null || BoardKeys.GetPressedStep() is not { } step) return;
        Select(_grid[Math.Clamp(_selected.X + step.X, 0, GridSizeX - 1), Math.Clamp(_selected.Y + step.Y, 0, GridSizeY - 1)]);
    }

    void Select(TicTacToeCell? cell)
    {
        // Hiding first matters when the same cell is selected again, for instance at the edge of
        // the board: it ends up shown.
        _selected?.Selection.Show(false);
        _selected = cell;
        _selected?.Selection.Show(true);
    }

    public void OnCellClicked(TicTacToeCell cell)
    {
        if (_isGameOver || !_isPlayerTurn || cell.State != TicTacToeBoard.Empty) return;
        Select(cell);
        Place(cell, TicTacToeBoard.Player);
        PlayAudio(PlayerMoveClip);
        if (IsDecided(cell, GameResult.PlayerWin)) return;
        _isPlayerTurn = false;
        StartRoutine(AiTurnRoutine());
    }

    IEnumerator AiTurnRoutine()
    {
        yield return Wait.Seconds(ThinkingSeconds);
        PerformAiMove();
    }

    void PerformAiMove()
    {
        // The move is null only on a full board, which IsDecided has already ended as a draw.
        if (_board.GetBestMove(Difficulty) is not { } move) return;
        var cell = _grid[move.X, move.Y];
        Place(cell, TicTacToeBoard.Ai);
        PlayAudio(AiMoveClip);
        if (!IsDecided(cell, GameResult.AiWin)) _isPlayerTurn = true;
    }

    void Place(TicTacToeCell cell, int side)
    {
        // Both copies have to change together: wins and free moves are read from the board, while
        // OnCellClicked looks at the cell's state.
        _board[cell.X, cell.Y] = side;
        cell.SetState(side);
    }

    bool IsDecided(TicTacToeCell cell, GameResult resultOfLine)
    {
        // The win is tested first because the last free cell can also complete a line. A failed
        // test leaves _winningCells empty, so a draw animates nothing in GameOver.
        if (_board.CheckWinAndCollect(cell.X, cell.Y, _winningCells)) GameOver(resultOfLine);
        else if (_board.IsBoardFull) GameOver(GameResult.Draw);
        else UpdateNearWinStates();
        return _isGameOver;
    }

    void UpdateNearWinStates()
    {
        var threats = _board.FindThreats();
        var isNew = false;
        // The operator |= does not short-circuit, so SetNearWin still reaches the remaining cells
        // after the first new threat.
        foreach (var cell in _grid) isNew |= cell.SetNearWin(threats.Contains(new(cell.X, cell.Y)));
        if (isNew) PlayAudio(NearWinClip);
    }

    void GameOver(GameResult result)
    {
        _isGameOver = true;
        _gameWin = result == GameResult.PlayerWin;
        Select(null);
        // Ends the warnings on cells outside the winning line; PlayWinAnimation then lights the
        // winning ones again.
        foreach (var cell in _grid) cell.SetNearWin(false);
        foreach (var cell in _winningCells) _grid[cell.X, cell.Y].PlayWinAnimation();

        var (clip, panel) = result switch
        {
            GameResult.PlayerWin => (WinClip, WinPanel),
            GameResult.AiWin => (LoseClip, LosePanel),
            _ => (DrawClip, DrawPanel),
        };
        PlayAudio(clip);
        // A draw has no winning line to wait for. Otherwise the delay of 1.1 seconds lets the win
        // animation, 1 second by default, finish before the panel appears.
        if (result == GameResult.Draw) panel?.SetActive(true);
        else StartRoutine(ShowPanelDelayed(panel, PanelDelay));
    }

    static IEnumerator ShowPanelDelayed(SceneObject? panel, float delay)
    {
        yield return Wait.Seconds(delay);
        panel?.SetActive(true);
    }

    void PlayAudio(AudioClip? clip)
    {
        if (clip is not null) AudioSource?.PlayOneShot(clip);
    }
}
