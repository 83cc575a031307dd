namespace Blastrix;

/// <summary>Shows a remark by the robot when the unit first comes near a place. This is saved with the place.</summary>
public class State_RemarkOnFirstVisit : MonoStateComponent
{
    [Authored] ActorDetectingArea _area;
    [Authored] RobotRadio _radio = new();
    [Authored] BrixDialogue _line = new();
    [Authored, Resolved] DSVarGetter<bool> _isMade = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_isMade.Value) return;
        _area.onActorEnter += OnVisited;
        UntilExit(() => _area.onActorEnter -= OnVisited);
    }

    void OnVisited(IActor visitor, Collider? collider)
    {
        if (_isMade.Value || !BrixGameStateProvider.IsPlayerReleased) return;
        _isMade.Value = true;
        Actor.SaveContextData();
        DS_DialogueSystem.GlobalSingle.MakeRemark(_radio.Relay([_line]));
    }
}
