/*
 * Turns trigger events around a centre into running states on level pieces. The runner state
 * resolves each collider to its owning actor, keeps the owner in the range's list and sets the
 * matching flag on the piece's data set. The additive state on the piece listens to those flags
 * and checks its far, mid and close states in or out. The ranges are handled independently, so a
 * piece inside all three runs three states at once. The two classes meet only in the piece's data
 * set.
 */
namespace Norvane;

/// <summary>Marks the level pieces around the actor by its three ranges, so that each can decide what to show at which distance.</summary>
public class TarvosSimpleLevelStreamerRunnerState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<TarvosSimpleLevelStreamerDataSet> _streamerData = new();

    public TarvosSimpleLevelStreamerDataSet StreamerData => _streamerData.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        var data = StreamerData;
        Watch(data.FarRangeDetector, data.FarRangeElements, static (piece, isInside) => piece.IsInsideFarRange = isInside);
        Watch(data.MidRangeDetector, data.MidRangeElements, static (piece, isInside) => piece.IsInsideMidRange = isInside);
        Watch(data.CloseRangeDetector, data.CloseRangeElements, static (piece, isInside) => piece.IsInsideCloseRange = isInside);
    }

    /// <summary>
    /// Called once per range. The local handlers capture that range's detector, list and mark
    /// action, so the three ranges share no handler state.
    /// </summary>
    void Watch(TriggerDetector detector, List<IActor> elements, Action<TarvosSimpleLevelStreamableDataSet, bool> mark)
    {
        // Elements that are inside now are detected again when the detector starts.
        elements.Clear();
        detector.onTriggerEnter += OnTriggerEnter;
        detector.onTriggerExit += OnTriggerExit;
        // Activated only after subscribing, so that the enter events of colliders already inside
        // reach the handler.
        detector.sceneObject.SetActive(true);
        UntilExit(() =>
        {
            detector.onTriggerEnter -= OnTriggerEnter;
            detector.onTriggerExit -= OnTriggerExit;
            // The detector may have been destroyed before the state exits, and its scene object
            // must not be used then.
            if (detector.IsAlive()) detector.sceneObject.SetActive(false);
        });

        void OnTriggerEnter(Collider3D other)
        {
            if (!TryFindPiece(other, out var owner, out var piece)) return;
            // Adds one entry per collider, without a duplicate check, because the exit handler
            // counts on it. With two colliders inside, the first exit leaves one entry and the
            // flag stays true; the second leaves none and the flag becomes false.
            elements.Add(owner);
            mark(piece, true);
        }

        void OnTriggerExit(Collider3D other)
        {
            if (!TryFindPiece(other, out var owner, out var piece)) return;
            elements.Remove(owner);
            // Other colliders of the same piece may still be inside.
            mark(piece, elements.Contains(owner));
        }
    }

    static bool TryFindPiece(Collider3D collider, [NotNullWhen(true)] out IActor? owner,
        [NotNullWhen(true)] out TarvosSimpleLevelStreamableDataSet? piece)
    {
        // Set first because && skips TryGetDataSet when the collider has no owner, and an out
        // parameter needs a value on every path.
        piece = null;
        return collider.GetFinalPointedColliderOwner(out owner, out _) && owner.TryGetDataSet(out piece);
    }
}

/// <summary>Runs a state for each of the streamer's ranges that this level piece is in.</summary>
public class TarvosSimpleLevelStreamableAdditiveState : InitializedMonoStateComponent
{
    [Authored, Resolved] DSGetter<TarvosSimpleLevelStreamableDataSet> _streamableData = new();
    [Authored] NorqState _farRange = new();
    [Authored] NorqState _midRange = new();
    [Authored] NorqState _closeRange = new();

    protected override void OnInitialize(ISOPool? pool)
    {
        _farRange.InitializeIfNeedsInitialize(pool);
        _midRange.InitializeIfNeedsInitialize(pool);
        _closeRange.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        var data = _streamableData.Required;
        // The events report only changes, so ranges that the piece is already in must be started
        // from the current flags.
        _farRange.State.CheckoutIf(Actor, data.IsInsideFarRange);
        _midRange.State.CheckoutIf(Actor, data.IsInsideMidRange);
        _closeRange.State.CheckoutIf(Actor, data.IsInsideCloseRange);
        data.onIsInsideFarRangeChanged += OnFarRangeChanged;
        data.onIsInsideMidRangeChanged += OnMidRangeChanged;
        data.onIsInsideCloseRangeChanged += OnCloseRangeChanged;
        UntilExit(() =>
        {
            data.onIsInsideFarRangeChanged -= OnFarRangeChanged;
            data.onIsInsideMidRangeChanged -= OnMidRangeChanged;
            data.onIsInsideCloseRangeChanged -= OnCloseRangeChanged;
        });
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Ends all three whatever the flags say, since the piece may still be inside a range when
        // this state exits.
        _farRange.State.CheckoutIf(Actor, false);
        _midRange.State.CheckoutIf(Actor, false);
        _closeRange.State.CheckoutIf(Actor, false);
    }

    void OnFarRangeChanged(IActor actor, bool was, bool isInside) => _farRange.State.CheckoutIf(Actor, isInside);
    void OnMidRangeChanged(IActor actor, bool was, bool isInside) => _midRange.State.CheckoutIf(Actor, isInside);
    void OnCloseRangeChanged(IActor actor, bool was, bool isInside) => _closeRange.State.CheckoutIf(Actor, isInside);
}
