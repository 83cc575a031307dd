namespace Blastrix;

/// <summary>Puts effects on actors.</summary>
public static class BrixActorExtensions
{
    /// <summary>Adds an effect that lasts for some seconds. Without a duration, the effect's own one applies.</summary>
    public static IActor? TryAddEffect(this IActor target, IActor? requesterFinalUser, IActor requester, SceneObject blueprint,
        float duration, bool beginEffect, bool setParentOnEnter, bool snapPosRotToParent,
        Action<IActor>? onBeforeStartActor = null, RelationKey? relationKey = null) =>
        TryAddEffect(target, requesterFinalUser, requester, blueprint, beginEffect, setParentOnEnter, snapPosRotToParent,
            onBeforeStartActor, relationKey, duration > 0 ? new TimerDelegation(duration) : null);

    /// <summary>
    /// Adds an effect to a target: a copy of the blueprint, or the given object itself. Returns null if the target cannot have effects.
    /// With <c>beginEffect: false</c> the caller can fill in the effect's data and begin it afterwards. A refused effect has already
    /// stopped on return.
    /// </summary>
    public static IActor? TryAddEffect(this IActor target, IActor? requesterFinalUser, IActor requester, SceneObject blueprint,
        bool beginEffect, bool setParentOnEnter, bool snapPosRotToParent, Action<IActor>? onBeforeStartActor = null,
        RelationKey? relationKey = null,
        IDelegationObject? durationDelegation = null)
    {
        if (!target.TryGetDataSet<EffectApplyAbleDataset>(out _)) return null;
        var effect = (blueprint.IsBlueprint ? requester.GOPool!.Retrieve(blueprint) : blueprint)?.GetComponent<IActor>();
        if (effect is null)
        {
            Log.Error(blueprint.name + " is no effect: it has no actor.", blueprint);
            return null;
        }

        effect.UserActor = target;
        effect.ConfiguredUpdateHandler = target.ConfiguredUpdateHandler;
        if (setParentOnEnter)
        {
            effect.MovementTransform.SetParent(target.MovementTransform);
            if (snapPosRotToParent) effect.MovementTransform.ResetLocalPosRot();
        }
        effect.InitializeIfNot();
        if (relationKey.IsAlive()) target.GetDataSet<RelationDataSet>().TryAddRelation(relationKey, effect);

        var applier = effect.GetDataSet<EffectApplierDataset>();
        if (durationDelegation is not null) applier.DurationDelegation.Register(durationDelegation);
        (applier.EffectFinalOwner, applier.EffectOwner) = (requesterFinalUser, requester);

        if (!beginEffect) return effect;
        onBeforeStartActor?.Invoke(effect);
        effect.BeginIfNot();
        return effect;
    }
}
