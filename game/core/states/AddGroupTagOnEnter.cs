/*
 * Registers the actor under a group key on entry and, unless content clears the flag, takes it out
 * again on exit.
 */
namespace Blastrix;

/// <summary>Adds the actor to a global group.</summary>
public class AddGroupTagOnEnter : MonoStateComponent
{
    [Authored] GenericKey _groupTag;
    [Authored] bool _removeAtExit = true;

    protected override void OnEnter()
    {
        base.OnEnter();
        ActorUtility.AddToGroup(_groupTag.ID, Actor);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_removeAtExit) ActorUtility.RemoveFromGroup(_groupTag.ID, Actor);
    }
}
