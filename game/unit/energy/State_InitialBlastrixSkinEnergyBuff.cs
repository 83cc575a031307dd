/*
 * Adds an effect to the final user, sets its value to the reserve and then begins it. On exit,
 * DelegationEnded tells the effect that the state which sets its duration is over.
 */
namespace Blastrix;

/// <summary>Gives the unit a large reserve of energy while the state runs.</summary>
public class State_InitialBlastrixSkinEnergyBuff : MonoStateComponent, IDelegationObject
{
    const float Reserve = 1000;

    [Authored] SceneObject _buffGO;
    [Authored] int _priority;

    public event Action<IDelegationObject>? DelegationEnded;

    public int Priority => _priority;
    public bool CanDelegate { get; set; }

    protected override void OnEnter()
    {
        base.OnEnter();
        var unit = Actor.FinalUser;
        var buff = unit.TryAddEffect(unit, Actor, _buffGO, beginEffect: false, setParentOnEnter: true, snapPosRotToParent: true,
            durationDelegation: this);
        // Set before BeginIfNot, which is why the effect is added without beginning. If no effect
        // was added, both steps are skipped.
        buff?.GetDataSet<FloatEffectDataset>().Value = Reserve;
        buff?.BeginIfNot();
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        DelegationEnded?.Invoke(this);
    }
}
