namespace Blastrix;

/// <summary>Applies a rune to its user. Its item key is set after it is initialized and before it begins.</summary>
public class RuneActor : Actor
{
    readonly RefVar<ItemKeyProvider> _itemKey = new();
    protected DS_RuneItem _runeItem = null!;

    public ItemKeyProvider ItemKey => _itemKey.Value;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet(_itemKey);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _runeItem = ItemKey.GetDataSet<DS_RuneItem>();
    }

    /// <summary>Takes the rune's actor from the pool and begins it for the user.</summary>
    public static IActor Spawn(ItemKeyProvider rune, IActor user, Transform parent)
    {
        var actor = DefaultPoolProvider.Retrieve(rune.GetDataSet<DS_RuneItem>().UsedBlueprint)!.GetComponent<IActor>()!;
        actor.transform.SetParent(parent, keepWorldPose: false);
        actor.UserActor = user;
        actor.InitializeIfNot();
        actor.GetDataSet<IVar<ItemKeyProvider>>().Value = rune;
        actor.BeginIfNot();
        return actor;
    }
}

/// <summary>Changes the unit's attributes while it runs.</summary>
public class RuneActor_Attribute : RuneActor
{
    protected override void OnBegin()
    {
        base.OnBegin();
        var attributes = FinalUser.GetDataSet<IBlastrixAttributeProvider>();
        foreach (var target in _runeItem.AttributeTargets) attributes.AddPersistentModifier(target);
    }

    protected override void OnStop()
    {
        base.OnStop();
        if (!FinalUser.IsAlive() || !FinalUser.TryGetDataSet<IBlastrixAttributeProvider>(out var attributes)) return;
        foreach (var target in _runeItem.AttributeTargets) Guard.Run(() => attributes.RemovePersistentModifier(target), this);
    }
}

/// <summary>Gives its actor one fixed rune, independent of the slots.</summary>
[Toolkit]
public class ACM_SpawnRuneAtStart : ActorBehaviour
{
    [Authored] ItemKeyProvider _runeToSpawn;
    IActor? _spawnedRuneActor;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _spawnedRuneActor = RuneActor.Spawn(_runeToSpawn, Actor, transform);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        if (_spawnedRuneActor.IsAlive()) _spawnedRuneActor.StopIfNot();
        _spawnedRuneActor = null;
    }
}
