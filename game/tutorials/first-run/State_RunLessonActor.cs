namespace Blastrix;

/// <summary>Shows and runs a part of a tutorial that is an actor of its own.</summary>
public class State_RunLessonActor : FirstRunState
{
    [Authored] Actor _actor;

    protected override void OnEnter()
    {
        base.OnEnter();
        Begin(_actor);
        UntilExit(() => Stop(_actor));
    }
}
