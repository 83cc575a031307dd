namespace Blastrix;

/// <summary>Lets a camera that frames a group also keep the player's unit in view.</summary>
public class UnitInView : Component
{
    [Authored] TargetGroup _group;

    protected override void WhenStarted() => _group.Targets.Add(new() { Target = BRIXPlayerHelper_Blastrix.MovementTransform });
}
