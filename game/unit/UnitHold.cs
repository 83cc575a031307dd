namespace Blastrix;

/// <summary>Gives a cut-scene control of the unit: until it is released, the unit does not move, cannot fire and takes no damage.</summary>
public static class UnitHold
{
    public static void Hold(this IActor unit, IActor scene, string freezeRequestID)
    {
        unit.GetDataSet<IBlastrixMovementController>().RequestFreezeMovement(freezeRequestID, resetVelocity: true);
        var blastrix = unit.GetDataSet<DS_Blastrix>();
        blastrix.ExplosionBlockers.Add(scene);
        blastrix.Holders.Add(scene);
    }

    /// <summary>Does nothing if the cut-scene does not hold the unit, or if the unit has lost its data with its map.</summary>
    public static void LetGo(this IActor unit, IActor scene, string freezeRequestID)
    {
        if (!unit.IsAlive() || unit.TryGetDataSet<DS_Blastrix>() is not { } blastrix || !blastrix.Holders.Remove(scene)) return;
        blastrix.ExplosionBlockers.Remove(scene);
        unit.TryGetDataSet<IBlastrixMovementController>()?.RequestUnFreezeMovement(freezeRequestID);
    }
}

/// <summary>
/// Refuses all damage while the player cannot act, because a cut-scene holds the unit or a panel covers the run. The protection lasts a
/// moment longer, so that the player can see the enemies; after a panel only if one has attacked during it, or opening panels would
/// protect.
/// </summary>
public class State_UnharmedWhileHeld : EffectGateState, IAttributeModificationModifier
{
    const float GraceSeconds = 1;

    [Authored, Resolved] DSGetter<DS_Blastrix> _blastrix = new();
    [Authored, Resolved] DSGetter<IAttributeModificationHandler> _health = new();
    [Authored] GenericKey _damageKey;
    double _safeUntil;

    protected override void OnEnter()
    {
        base.OnEnter();
        var modifiers = _health.Required.AttributeModificationModifiers;
        modifiers.Add(this);
        UntilExit(() => modifiers.Remove(this));
        RegisterUpdate(UpdateMode.Update, FollowScenes);
    }

    public override bool HandleEffect(IActor effectActor) => !effectActor.ContainsTag(_damageKey.ID) || !IsSafe();

    /// <summary>An effect that was accepted earlier, such as a burn, would still do damage.</summary>
    public void Modify(AttributeModificationArgs args)
    {
        if (args.Applier is not null && args.Modification < 0 && IsSafe()) args.ModifyValue(0, this);
    }

    bool IsHeld => _blastrix.Required.Holders.Count > 0;

    void FollowScenes()
    {
        if (IsHeld) Prolong();
    }

    bool IsSafe()
    {
        if (IsHeld || PlayArea.IsCovered) Prolong();
        return Clock.Now < _safeUntil;
    }

    void Prolong() => _safeUntil = Clock.Now + GraceSeconds;
}
