namespace Blastrix;

/// <summary>Shows the platform when a chamber's attack is completed, or at once if it is the player's base.</summary>
public class State_ActivateRebasePlatformOnLayerAttackComplete : RebasePlatformGate
{
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _itemKeyDataset = new();
    [Authored, Resolved] DSVarGetter<string> _selectedBase = new();
    /// <summary>The chamber's name in the map's list of places. It is streamed, so content cannot refer to it.</summary>
    [Authored] string _attackHappenedLayer = "";
    [Authored] ItemKeyProvider _map;
    DS_EnvironmentGlobalPersistent _environmentGlobalPersistent = null!;

    bool IsCompleted =>
        _environmentGlobalPersistent.IsAttackLayerCompleted(DS_EnvironmentGlobalPersistent.GetActorUniqueID(_map, _attackHappenedLayer));

    protected override void OnEnter()
    {
        base.OnEnter();
        _environmentGlobalPersistent = DS_EnvironmentGlobalPersistent.GlobalSingle;
        if (_itemKeyDataset.Value.Key == _selectedBase.Value || IsCompleted) BeginPlatform();
        else _environmentGlobalPersistent.OnAttackLayerCompleted += OnAttackLayerCompleted;
    }

    protected override void OnExit()
    {
        base.OnExit();
        _environmentGlobalPersistent.OnAttackLayerCompleted -= OnAttackLayerCompleted;
    }

    void OnAttackLayerCompleted(string id)
    {
        Log.Info("Attack Layer Completed: " + id + " from " + Actor.name, this);
        if (!IsCompleted) return;
        _environmentGlobalPersistent.OnAttackLayerCompleted -= OnAttackLayerCompleted;
        BeginPlatform();
    }
}

/// <summary>Opens the hatch in the floor of a completed chamber, but not during a dialogue.</summary>
public class State_OpenHatchAfterDialogue : MonoStateComponent
{
    static readonly Wait UntilRobotSpeaks = Wait.Seconds(2);

    [Authored] SceneObject _hatch;

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(Open());
        UntilExit(StopAllRoutines);
    }

    IEnumerator Open()
    {
        yield return UntilRobotSpeaks;
        while (DS_DialogueSystem.GlobalSingle.ActiveDialogue is not null) yield return Wait.Frame;
        _hatch.SetActive(false);
    }
}

/// <summary>Unlocks an item when the chamber's attack is completed.</summary>
[Toolkit]
public class State_UnlockItemOnAttackCompleted : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_InterLayerPersistent> _interLayerPersistent = new();
    [Authored] ItemKeyProvider _unlockedItemKey;

    protected override void OnEnter()
    {
        base.OnEnter();
        var saved = _interLayerPersistent.Required;
        if (saved.AttackCompleted) Unlock(Actor);
        else saved.onAttackCompleted += Unlock;
        UntilExit(() => saved.onAttackCompleted -= Unlock);
    }

    void Unlock(IActor chamber) => _unlockedItemKey.GetDataSet<DS_LockedItem>().Lock!.Unlock();
}

/// <summary>Copies a platform's item key into the chamber's variable.</summary>
public class State_RebasePlatformInterLayerConnection : ItemKeyOwnerBaseState
{
    /// <summary>Resolved on the platform.</summary>
    [Authored] DSVarGetter<ItemKeyProvider> _rebasePlatformItemKey = new();
    [Authored] DSContextAddress _rebasePlatform = new();

    protected override void OnGetData()
    {
        base.OnGetData();
        _itemKeyDataset.Value = _rebasePlatformItemKey.Get(_rebasePlatform.GetAddressMain(Actor))!.Value;
    }
}

/// <summary>
/// Locks the chamber and shows an arrow to its platform, while the unit is inside and has not taken that platform for free.
/// </summary>
public class State_LockInterLayerUntilFreeBaseUnlocked : ItemKeyOwnerBaseState
{
    const string LogPrefix = "State_LockInterLayerUntilFreeBaseUnlocked TryAddNavigationAssist";

    [Authored, Resolved] DSGetter<DS_InterLayer> _interLayer = new();
    [Authored] RelationKey _rebasePlatformRelationKey;
    PlayerNavigationAssistRequest? _playerNavigationAssistRequest;

    protected override bool RegisterCountChange => true;
    ItemKeyProvider Base => _itemKeyDataset.Value;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (Base.GetDataSet<BuyAbleItemDataset>().GetBuyCostPack(0).FirstOrDefault() is { Count: not 0 }) return;
        var layer = _interLayer.Required;
        Follow(Actor, layer.IsPlayerInLayer);
        layer.onIsPlayerInLayerChanged += Follow;
        UntilExit(() =>
        {
            layer.onIsPlayerInLayerChanged -= Follow;
            Release();
        });
    }

    // The platform is inside the chamber. If the lock stayed, it would trap the unit at its own base.
    protected override void OnItemCountChangeClean(int newCount)
    {
        if (newCount != 0) Release();
    }

    void Follow(IActor? chamber, bool isInside)
    {
        Release();
        if (!isInside || Base.GetCountInDefaultInventory() != 0) return;
        _interLayer.Required.LockRequestingActors.Add(Actor);
        TryAddNavigationAssist();
    }

    void Release()
    {
        _interLayer.Required.LockRequestingActors.Remove(Actor);
        if (_playerNavigationAssistRequest is null) return;
        GlobalDataSets.TryGetDataSet<DS_PlayerNavigationAssistGlobal>()?.RemoveNavigationAssist(_playerNavigationAssistRequest);
        _playerNavigationAssistRequest = null;
    }

    void TryAddNavigationAssist()
    {
        Log.Info(LogPrefix, this);
        if (!GlobalServices.TryGetService<TerrainSectionService>(out var sections)) return;
        var section = sections.GetTerrainSectionActor(Base);
        Log.Info(LogPrefix + " isTerrainSectionActorValid: " + section.IsAlive(), this);
        if (section?.GetDataSet<RelationDataSet>() is not { } relations || !relations.ContainsRelation(_rebasePlatformRelationKey)) return;
        Log.Info(LogPrefix + " contains rebase platform relation", this);
        if (relations.GetRelationRelativeList(_rebasePlatformRelationKey) is not [var platform, ..]) return;
        Log.Info(LogPrefix + " rebase platform found: " + platform.name, this);
        _playerNavigationAssistRequest = new(platform.transform, NavigationAssistType.IndicatorArrowOnPlayer);
        DS_PlayerNavigationAssistGlobal.GlobalSingle.AddNavigationAssist(_playerNavigationAssistRequest);
    }
}
