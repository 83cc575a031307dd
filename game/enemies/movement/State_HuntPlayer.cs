/*
 * Entering adds the player's movement transform to the target list and gives the module control,
 * which makes EnemyActor_Climber subscribe its climbing; exit undoes both.
 */
namespace Blastrix;

/// <summary>Sets the player's unit as a climbing enemy's target and starts it crawling.</summary>
public class State_HuntPlayer : MonoStateComponent
{
    [Authored, Resolved] DSGetter<ListDataSet<Transform>> _movementTargets = new();
    [Authored, Resolved] DSGetter<DS_BlastrixMovementModule_Default> _movementModule = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var (targets, module) = (_movementTargets.Required.List, _movementModule.Required);
        if (BRIXPlayerHelper_Blastrix.BlastrixActor is { } unit) targets.Add(unit.MovementTransform);
        // Empties the whole list, including targets that others added.
        UntilExit(targets.Clear);
        module.IsControlling = true;
        UntilExit(() => module.IsControlling = false);
    }
}
