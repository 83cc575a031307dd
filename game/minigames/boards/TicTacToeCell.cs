/*
 * Passes clicks on to the controller, which checks the turn and answers through SetState; the cell
 * does not place a mark by itself. The fly-in and the win animation share one routine field, so
 * the second can stop the first. The pulse is a tween inside TicTacToePiece and writes the same
 * scale as the win animation, so it has to end before that starts.
 */
namespace Blastrix;

/// <summary>A cell of the board, which the player clicks to put a mark there. New marks fly in from any side.</summary>
public class TicTacToeCell : Component
{
    public Button Button;
    public KeySelection Selection;
    public TicTacToePiece XBlueprint, OBlueprint;
    public Vector2 PieceSize = new(80);
    public float SpawnDistance = 300, SpawnDuration = 0.3f;
    public float WinScaleMultiplier = 1.5f, WinAnimationDuration = 1;
    public SceneObject? ExplosionVFXBlueprint;

    TicTacToeController _controller = null!;
    TicTacToePiece? _currentPiece;
    Routine? _animationRoutine;

    public int State { get; private set; }
    public int X { get; private set; }
    public int Y { get; private set; }
    /// <summary>Whether the mark is shown as part of a line that is about to win.</summary>
    public bool IsNearWin { get; private set; }

    public void Init(int x, int y, TicTacToeController controller)
    {
        (X, Y, _controller) = (x, y, controller);
        Button.Clicked += OnClicked;
    }

    void OnClicked() => _controller.OnCellClicked(this);

    public void SetState(int newState)
    {
        if (State == newState) return;
        State = newState;
        // The controller only marks empty cells, so newState is Player or Ai here and there is no
        // older piece to remove.
        _currentPiece = Objects.Clone(newState == TicTacToeBoard.Player ? XBlueprint : OBlueprint, transform);
        var rect = (RectTransform)_currentPiece.transform;
        rect.SetAnchors(new(0.5f), new(0.5f));
        rect.Pivot = new(0.5f);
        rect.SizeDelta = PieceSize;
        // A random angle on a full circle: a quarter turn at distance 300 starts the mark at (0,
        // 300), straight above the centre.
        var direction = Chance.Cosmetic.NextSingle() * MathF.Tau;
        rect.AnchoredPosition = SpawnDistance * new Vector2(MathF.Cos(direction), MathF.Sin(direction));
        _animationRoutine = StartRoutine(AnimateToCenter(rect));
    }

    IEnumerator AnimateToCenter(RectTransform piece)
    {
        var start = piece.AnchoredPosition;
        for (var elapsed = 0f; elapsed < SpawnDuration; elapsed += Clock.PanelDelta)
        {
            // The remaining distance shrinks with the cube of the remaining time, so halfway
            // through only an eighth is left: 300 becomes 37.5.
            piece.AnchoredPosition = start * MathF.Pow(1 - elapsed / SpawnDuration, 3);
            yield return Wait.Frame;
        }
        piece.AnchoredPosition = Vector2.Zero;
    }

    /// <summary>Returns true if this has turned the highlight on.</summary>
    public bool SetNearWin(bool active)
    {
        // True is returned only for a change from off to on, which lets the controller play its
        // warning once and not after every move.
        if (IsNearWin == active) return false;
        IsNearWin = active;
        _currentPiece?.SetFire(active);
        _currentPiece?.AnimatePulse(active);
        return active;
    }

    public void PlayWinAnimation()
    {
        if (_currentPiece is null) return;
        _currentPiece.AnimatePulse(false);
        _currentPiece.SetFire(true);
        IsNearWin = false;
        // The winning mark may still be flying in, and both routines would then set its position.
        StopRoutine(_animationRoutine);
        // The other cells would otherwise be drawn over the enlarged mark. Cells are placed by
        // coordinates, so the new order does not move them.
        transform.SetAsLastSibling();
        _animationRoutine = StartRoutine(WinAnimationRoutine((RectTransform)_currentPiece.transform));
    }

    IEnumerator WinAnimationRoutine(RectTransform piece)
    {
        piece.AnchoredPosition = Vector2.Zero;
        for (var elapsed = 0f; elapsed < WinAnimationDuration; elapsed += Clock.PanelDelta)
        {
            // A quarter of a sine wave, fast at first: halfway, with a multiplier of 1.5, the
            // scale is already about 1.35.
            piece.LocalScale = new(1 + (WinScaleMultiplier - 1) * MathF.Sin(elapsed / WinAnimationDuration * MathF.PI / 2));
            yield return Wait.Frame;
        }
        piece.LocalScale = new(WinScaleMultiplier);
        SpawnExplosion(piece);
    }

    // The effect stays on the board until the next game.
    void SpawnExplosion(RectTransform piece)
    {
        if (ExplosionVFXBlueprint is null) return;
        // The parent is the board panel, so the effect outlives the piece and goes when ClearBoard
        // empties the panel.
        Objects.Clone(ExplosionVFXBlueprint, piece.Position, Quaternion.Identity, transform.Parent);
        piece.sceneObject.Destroy();
        _currentPiece = null;
    }
}

/// <summary>A player's mark. It burns and pulses when its line is about to win.</summary>
public class TicTacToePiece : Component
{
    const float PulseScale = 1.2f, PulseSeconds = 0.5f;

    public SceneObject? FireEffect;

    public void SetFire(bool active) => FireEffect?.SetActive(active);

    public void AnimatePulse(bool active)
    {
        Tweens.Kill(transform);
        // A killed pulse can leave the scale anywhere up to 1.2, and the next one has to start
        // from 1.
        transform.LocalScale = Vector3.One;
        if (active) transform.ScaleTo(PulseScale, PulseSeconds).Repeated(Tween.Endless, backAndForth: true);
    }
}
