/*
 * Lets a prop take damage and fall apart. DS_BreakableProp holds the prop's parts and records
 * where the fragments sit before a break moves them. On a lethal change,
 * State_BreakablePropControl swaps the stable object for the broken one and starts a routine that
 * places, throws and hides the fragments. Each applied modification is also raised with the prop's
 * ID, under which State_InterLayerCommon stores the health, so the ID must be set before damage
 * arrives.
 */
namespace Blastrix;

/// <summary>Reports a prop's health to its chamber, and breaks the prop into fragments when the health reaches 0.</summary>
public class State_BreakablePropControl : AttributeHandleOwnerState
{
    [Authored, Resolved] DSGetter<DS_BreakableProp> _propDataset = new();
    [Authored, Resolved] DSGetter<EnCameraDataset> _cameraDataset = DSGetter<EnCameraDataset>.SingleGlobal();
    [Authored, Resolved] DSGetter<BrixSoundDataSet> _soundData = new();
    [Authored] EventField<int, float> _propHealthChanged = new();
    Routine? _coroutine;

    /// <summary>
    /// Modifications are used instead of plain value changes because they carry the applier, from
    /// which the damage position is read.
    /// </summary>
    protected override bool RegisterModificationApplied => true;
    protected override bool RegisterValueChange => false;
    DS_BreakableProp Prop => _propDataset.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Break hides this object, so a prop that is started again after a repair needs it shown.
        Prop.StableSceneObject?.SetActive(true);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Stopped first, so that a prop reset in the middle of a break does not go on to throw the
        // fragments hidden below.
        StopRoutine(_coroutine);
        Prop.UnStableSceneObject?.SetActive(false);
        Prop.BrokenPiecesParent?.SetActive(false);
        foreach (var piece in Prop.BrokenPieces.Keys)
        {
            Tweens.Kill(piece.transform);
            piece.sceneObject.SetActive(false);
        }
    }

    protected override void OnModificationApplied(AttributeModificationArgs args, AttributeChange change)
    {
        // The position is null if there is no applier or it has no DamageDataset. The fragments
        // then start at the prop itself.
        if (change.IsLethal) Break(args.Applier?.TryGetDataSet<DamageDataset>()?.DamagePosition);
        _propHealthChanged.Raise(Actor, Prop.ID, change.NewValue);
    }

    void Break(Vector3? damagePosition)
    {
        _soundData.Required.PlayRandom(1);
        Prop.StableSceneObject?.SetActive(false);
        Prop.UnStableSceneObject?.SetActive(true);
        Prop.BreakParticle?.Play();
        // A prop without fragments ends here, with just the sound, the swap and the particles.
        if (Prop.BrokenPiecesParent is not { } parent) return;
        // The same fragments serve every break, so they are first put back where they were
        // recorded.
        foreach (var (piece, position) in Prop.BrokenPieces) Fragments.Restore(piece, position);
        _coroutine = StartRoutine(Scatter(parent, damagePosition));
    }

    IEnumerator Scatter(SceneObject parent, Vector3? damagePosition)
    {
        // Undoes the shift towards the damage from an earlier break, which would otherwise add up.
        parent.transform.LocalPosition = Vector3.Zero;
        if (!IsOnScreen(parent.transform.Position))
        {
            parent.SetActive(false);
            yield break;
        }

        // Relies on the parent still having the children recorded at initialization, in the same
        // order. This covers children without a body too, which BrokenPieces leaves out.
        for (var i = 0; i < Prop.FructuredLocalPositions.Length; i++)
            parent.transform.Children[i].LocalPosition = Prop.FructuredLocalPositions[i];
        // Moves the fragments halfway to the damage: with the parent at (10, 0, 0) and damage at
        // (14, 2, 0), they start from (12, 1, 0).
        if (damagePosition is { } origin) parent.transform.Position = Vector3.Lerp(parent.transform.Position, origin, 0.5f);
        parent.SetActive(true);
        // Leaves two steps between activating the fragments and throwing them.
        yield return Wait.Step;
        yield return Wait.Step;

        var pieces = Prop.BrokenPieces.Keys;
        foreach (var piece in pieces) Fragments.Throw(piece);
        yield return Fragments.Vanish(pieces);
        parent.SetActive(false);
    }

    /// <summary>
    /// Viewport coordinates run from 0 to 1 across the screen, and a positive Z means in front of
    /// the camera. Without a camera the result is false, so no fragments are shown.
    /// </summary>
    bool IsOnScreen(Vector3 point) =>
        _cameraDataset.Required.GamePlayCamera?.WorldToViewportPoint(point) is { X: >= 0 and <= 1, Y: >= 0 and <= 1, Z: > 0 };
}

/// <summary>The parts of a prop that bombs can break.</summary>
public class DS_BreakableProp : DataSet
{
    public SceneObject? StableSceneObject;
    /// <summary>Its children are the fragments, each with a body.</summary>
    public SceneObject? BrokenPiecesParent;
    /// <summary>Visible after it has been broken.</summary>
    public SceneObject? UnStableSceneObject;
    public ParticleSystem? BreakParticle;
    /// <summary>Set by the chamber.</summary>
    public int ID;

    /// <summary>By the fragment's child index.</summary>
    public Vector3[] FructuredLocalPositions { get; private set; } = [];
    public Dictionary<Body, Vector3> BrokenPieces { get; } = [];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        if (BrokenPiecesParent is null) return;
        var pieces = BrokenPiecesParent.transform.Children;
        // Recorded before any break. Without a parent both collections stay empty, and the loops
        // over them do nothing.
        FructuredLocalPositions = [.. pieces.Select(piece => piece.LocalPosition)];
        foreach (var piece in pieces)
            if (piece.GetComponent<Body>() is { } body) BrokenPieces[body] = piece.LocalPosition;
    }
}

public class MNF_BreakableProp : TemplateSingleDataManifest<DS_BreakableProp>;
