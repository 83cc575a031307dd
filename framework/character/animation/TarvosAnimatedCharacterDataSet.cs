/*
 * Groups the animation components of an actor, any of which may be null, and provides a manifest
 * that installs the group on an actor.
 */
namespace Norvane;

/// <summary>The components that animate a character.</summary>
public class TarvosAnimatedCharacterDataSet : DataSet, IAnimPlayerDataSet
{
    [Authored] AnimationPlayer? _animPlayer;
    [Authored] Animator? _animator;
    [Authored] AnimatorMotion? _animatorMotion;

    public AnimationPlayer? AnimPlayer { get => _animPlayer; set => _animPlayer = value; }
    public Animator? Animator => _animator;
    public AnimatorMotion? AnimatorMotion => _animatorMotion;

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        // Binds the set under the interface too, which is the type TarvosPlayAnimationState asks
        // for to get its player.
        BindField<IAnimPlayerDataSet>(context);
    }
}

public class TarvosAnimatedObjectManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<TarvosAnimatedCharacterDataSet> _data = new();

    public override void OnInstallManifestData(IActor? actor) => _data.InstallField(actor);
}
