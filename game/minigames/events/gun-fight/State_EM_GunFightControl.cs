namespace Blastrix;

/// <summary>The gun fight: gives all units the same gun with a strong recoil, and shows the unit whose death decides the fight.</summary>
public class State_EM_GunFightControl : EventGameState
{
    /// <summary>The rivals' Power in relation to the player's; the upper bound is exclusive.</summary>
    const int WeakestRival = -3, StrongestRival = 3;
    const float AddedRecoil = 2, EndDelay = 2, SecondsOnLoser = 5;

    [Authored, Resolved] DSGetter<DS_EM_GunFightControl> _gunFightControl = new();
    [Authored] EventField<DamageAbleActorDiedArgs> _blastrixDied = new();
    [Authored] EventField<FollowTargetChangeArgs> _targetChange = new();
    [Authored] GenericKey _blastrixs;
    [Authored] FeedbackPlayer _blastrixDiedFeedback;
    readonly List<DS_BlastrixUsablesController> _usableBlastrixs = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        var control = _gunFightControl.Required;
        control.GunSelection = control.GunSelections.Count > 0 ? control.GunSelections[Chance.Range(0, control.GunSelections.Count)] : null;
        var power = DefaultPlayerInventory.GetItemCount(BRIXPlayerHelper_Upgrade.PowerKey);
        foreach (var unit in ActorUtility.GetOrCreateActorGroupList(_blastrixs.ID).MainList)
        {
            if (unit != BRIXPlayerHelper_Blastrix.BlastrixActor)
                unit.GetDataSet<IBlastrixAttributeLevelSetter>().SetUpgradeLevelOfAttribute(BlastrixAttributeType.Power,
                    Math.Max(power + Chance.Range(WeakestRival, StrongestRival), 0));
            if (control.GunSelection is { } gun) Arm(unit, gun);
            FollowGuns(unit.GetDataSet<DS_BlastrixUsablesController>());
        }
        RegisterToEventField(_blastrixDied, OnBlastrixDied);
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var usables in _usableBlastrixs) usables.ControllerInstances.onChange -= OnControllersChanged;
        _usableBlastrixs.Clear();
    }

    static void Arm(IActor unit, GunFightGunSelection gun)
    {
        unit.GetDataSet<IInventory>().SetItemCount(gun.GunKey, gun.Count, saveImmediately: false);
        var blastrix = unit.GetDataSet<DS_Blastrix>();
        blastrix.SelectedBombKeys.Add(gun.GunKey);
        blastrix.SelectedBombKey = gun.GunKey;
    }

    void FollowGuns(DS_BlastrixUsablesController usables)
    {
        _usableBlastrixs.Add(usables);
        usables.ControllerInstances.onChange += OnControllersChanged;
        OnControllersChanged(usables.ControllerInstances);
    }

    static void OnControllersChanged(SignalingDictionary<ItemKeyProvider, IActor, ItemKeyProvider, IActor> controllers)
    {
        foreach (var controller in controllers.Values)
            if (controller.TryGetDataSet<DS_BlastrixUsableItemLauncherGun>() is { } gun) gun.ReverseForceModification = AddedRecoil;
    }

    void OnBlastrixDied(EventArgs args, DamageAbleActorDiedArgs death)
    {
        End(isWon: death.DiedActor.FinalUser != BRIXPlayerHelper_Blastrix.BlastrixActor, EndDelay);
        _targetChange.Raise(Actor, new(death.DiedActor.MovementTransform, SecondsOnLoser, 0));
        _blastrixDiedFeedback.Play();
        StartRoutine(EndFeedback());
    }

    IEnumerator EndFeedback()
    {
        yield return Wait.Seconds(EndDelay);
        _blastrixDiedFeedback.enabled = false;
    }
}

/// <summary>Changes the maximum health of a rival.</summary>
public class State_EM_GunFightAIDebuff : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IAttributeModificationHandler> _health = new();
    /// <summary>Added to the health; negative to weaken the rival.</summary>
    [Authored] float _healthDebuff;

    protected override void OnEnter()
    {
        base.OnEnter();
        var change = new AttributeModificationArgs(_healthDebuff, Actor.FinalUser, Actor, Actor, isFactor: true,
            maxValueIncreasingFactor: true);
        _health.Required.RequestHandle(change);
        UntilExit(() => _health.Required.RequestRemove(change));
    }
}
