namespace Blastrix;

/// <summary>
/// Changes the controls of a unit in the void: no bombs, no gravity, one attribute disabled, and each new touch fires the hook.
/// </summary>
public class State_VoidEffect : MonoStateComponent
{
    [Authored, Resolved(Optional = true)]
    DSGetter<IRigidbodyDataset2D> _rigidbody = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved(Optional = true)]
    DSGetter<INumericAttribute> _attribute = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved(Optional = true)]
    DSGetter<IAttributeModificationHandler> _handle = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] ItemKeyProvider _hookAbilityKey;
    /// <summary>A unit with this tag is near a rock and can steer instead.</summary>
    [Authored] GenericKey _voidAreaMovementTag;
    [Authored] float _velocityResetTime = 0.5f;

    protected override void OnEnter()
    {
        base.OnEnter();
        var unit = Actor.FinalUser;
        if (unit.TryGetDataSet<DS_Blastrix>(out var bombs)) BlockBombs(bombs);
        if (unit.TryGetDataSet<IAbilityUserService>(out var abilities) && unit.TryGetDataSet<DS_InputDataset>(out var input))
            StartRoutine(HookOnTouch(abilities, input));
        if (_handle.Data is { } handler)
        {
            var cancellation = new AttributeModificationArgs(-_attribute.Required.Current, unit, Actor.UserActor, Actor, isFactor: true);
            handler.RequestHandle(cancellation);
            UntilExit(() => handler.RequestRemove(cancellation));
        }
        if ((_rigidbody.Data?.Rigidbody ?? unit.MovementTransform.GetComponent<Body>()) is not { } body) return;
        body.GravityScale = 0;
        UntilExit(() => body.OrNull()?.GravityScale = 1);
        StartRoutine(Calm(body));
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
    }

    void BlockBombs(DS_Blastrix unit)
    {
        var effect = Actor;
        unit.ExplosionBlockers.Add(effect);
        UntilExit(() => unit.ExplosionBlockers.Remove(effect));
        unit.ActiveUsableInstance?.StopIfNot();
        unit.ActiveUsableInstance = null;
    }

    IEnumerator HookOnTouch(IAbilityUserService abilities, DS_InputDataset input)
    {
        while (true)
        {
            while (!abilities.CanUseAbility(_hookAbilityKey)) yield return Wait.Frame;
            while (input.HasInput) yield return Wait.Frame;
            while (!input.HasInput) yield return Wait.Frame;
            if (!abilities.Actor.ContainsTag(_voidAreaMovementTag.ID)) abilities.TryUseAbility(_hookAbilityKey, null);
            yield return Wait.Frame;
        }
    }

    IEnumerator Calm(Body body)
    {
        for (var timer = new Timer(_velocityResetTime); timer.TickFixed();)
        {
            body.Velocity = Vector2.Lerp(body.Velocity, Vector2.Zero, timer.Percentage);
            yield return Wait.Step;
        }
    }
}
