namespace Norvane;

/// <summary>
/// The transforms for an actor's movement, view and facing direction. The final ones are those of the last user in the chain: a weapon aims
/// where its owner looks.
/// </summary>
public class DS_Positioning : DataSet
{
    [Authored] Transform? _moveTransform;
    [Authored] Transform? _lookTransform;
    [Authored] Transform? _facingTransform;

    public Transform MoveTransform { get => _moveTransform!; set => _moveTransform = value; }
    public Transform LookTransform { get => _lookTransform!; set => _lookTransform = value; }
    public Transform FacingTransform { get => _facingTransform!; set => _facingTransform = value; }
    public Transform FinalMoveTransform { get; private set; } = null!;
    public Transform FinalLookTransform { get; private set; } = null!;
    public Transform FinalFacingTransform { get; private set; } = null!;

    protected override void OnInitializeInstanceData(IDataSetContext context)
    {
        base.OnInitializeInstanceData(context);
        context.onUserContextChanged += OnUserContextChanged;
        if (Actor is not { } actor) return;
        _facingTransform ??= actor.MovementTransform;
        _lookTransform ??= actor.MovementTransform;
        _moveTransform ??= actor.MovementTransform;
        Resolve();
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        if (context is not null) context.onUserContextChanged -= OnUserContextChanged;
    }

    void OnUserContextChanged(IDataSetContext context, IDataSetContext? old, IDataSetContext? user) => Resolve();

    // The user has resolved its own ones in the same way, so they are those of the last user in the chain.
    void Resolve() => (FinalMoveTransform, FinalLookTransform, FinalFacingTransform) =
        Actor?.UserActor is { } user && user.TryGetDataSet<DS_Positioning>(out var users)
            ? (users.FinalMoveTransform, users.FinalLookTransform, users.FinalFacingTransform)
            : (MoveTransform, LookTransform, FacingTransform);
}

/// <summary>Shortcuts to the positioning transforms of an actor.</summary>
public static partial class ActorExtensions
{
    public static DS_Positioning GetPositioning(this IDataSetContext context) => context.GetDataSet<DS_Positioning>();
    public static Transform GetMoveTransform(this IDataSetContext context) => context.GetPositioning().MoveTransform;
    public static Transform GetLookTransform(this IDataSetContext context) => context.GetPositioning().LookTransform;
    public static Transform GetFacingTransform(this IDataSetContext context) => context.GetPositioning().FacingTransform;
    public static void SetMoveTransform(this IDataSetContext context, Transform transform) =>
        context.GetPositioning().MoveTransform = transform;
    public static void SetLookTransform(this IDataSetContext context, Transform transform) =>
        context.GetPositioning().LookTransform = transform;
    public static void SetFacingTransform(this IDataSetContext context, Transform transform) =>
        context.GetPositioning().FacingTransform = transform;
    public static Transform GetFinalMoveTransform(this IDataSetContext context) => context.GetPositioning().FinalMoveTransform;
    public static Transform GetFinalLookTransform(this IDataSetContext context) => context.GetPositioning().FinalLookTransform;
    public static Transform GetFinalFacingTransform(this IDataSetContext context) => context.GetPositioning().FinalFacingTransform;

    // These change the transforms of the final user. Actors that have already resolved their final transforms keep the old ones.
    public static void SetFinalMoveTransform(this IActor actor, Transform transform) => actor.FinalUser.SetMoveTransform(transform);
    public static void SetFinalLookTransform(this IActor actor, Transform transform) => actor.FinalUser.SetLookTransform(transform);
    public static void SetFinalFacingTransform(this IActor actor, Transform transform) => actor.FinalUser.SetFacingTransform(transform);
}
