namespace Blastrix;

/// <summary>Gives its actor a tag from entry to exit.</summary>
public class State_TagWhileRunning : MonoStateComponent
{
    [Authored] GenericKey _tag = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        Actor.AddTag(_tag.ID);
        UntilExit(() => Actor.RemoveTag(_tag.ID));
    }
}
