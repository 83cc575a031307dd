/*
 * Makes an actor's animation player available through the data set system. Configuration in the
 * editor fills an empty reference, and binding registers the set under its interface, so readers
 * depend on IAnimPlayerDataSet only.
 */
namespace Norvane;

/// <summary>Provides the component that plays an actor's animations.</summary>
public interface IAnimPlayerDataSet : IDataSet
{
    AnimationPlayer? AnimPlayer { get; set; }
}

public class TarvosAnimPlayerDataSet : DataSet, IAnimPlayerDataSet
{
    [Authored] AnimationPlayer? _animPlayer;

    public AnimationPlayer? AnimPlayer { get => _animPlayer; set => _animPlayer = value; }

    protected override void OnConfigureEditorData(IActor actor)
    {
        base.OnConfigureEditorData(actor);
        if (_animPlayer.IsAlive()) return;
        // Inactive children are searched too. An existing player wins; otherwise one is added
        // beside the first Animator, and without either the field stays null.
        _animPlayer = actor.sceneObject.GetComponentInChildren<AnimationPlayer>(includeInactive: true)
            ?? actor.sceneObject.GetComponentInChildren<Animator>(includeInactive: true)?.sceneObject.AddComponent<AnimationPlayer>();
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IAnimPlayerDataSet>(context);
    }
}

public class TarvosAnimPlayerManifest : TemplateSingleDataManifest<TarvosAnimPlayerDataSet>;
