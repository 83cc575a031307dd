namespace Blastrix;

/// <summary>Tracks the unit's active bomb, whatever has spawned it, and lets the unit fire again when it ends.</summary>
public class State_ControlActiveBomb : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Blastrix> _playerBombDataSet = new();
    /// <summary>The key through which a bomb refers to its unit.</summary>
    [Authored] RelationKey _relationKey;

    DS_Blastrix Unit => _playerBombDataSet.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        Unit.onActiveUsableInstanceChanged += OnActiveBombChanged;
        UntilExit(() => Unit.onActiveUsableInstanceChanged -= OnActiveBombChanged);
    }

    protected override void OnExit()
    {
        base.OnExit();
        Unit.ActiveUsableInstance?.StopIfNot();
        Unit.ActiveUsableInstance = null;
    }

    void OnActiveBombChanged(IDataSetContext? unit, Actor? old, Actor? bomb)
    {
        if (old is not null) old.onActorCancelOrFinish -= OnBombEnded;
        if (bomb is null) return;
        Introduce(bomb.GetDataSet<RelationDataSet>());
        bomb.onActorCancelOrFinish += OnBombEnded;
    }

    // A pooled bomb can still refer to the unit of its last use.
    void Introduce(RelationDataSet relations)
    {
        if (relations.ContainsRelation(_relationKey) && relations.GetRelationRelativeList(_relationKey) is [var former, ..]
            && former != Actor)
            relations.TryRemoveRelation(_relationKey, former);
        relations.TryAddRelation(_relationKey, Actor);
    }

    void OnBombEnded(UsableActorEventArgs end)
    {
        end.Instance.onActorCancelOrFinish -= OnBombEnded;
        Unit.ActiveUsableInstance = null;
    }
}
