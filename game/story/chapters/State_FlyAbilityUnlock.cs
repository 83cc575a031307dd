namespace Blastrix;

/// <summary>Unlocks the wings: the unit is pulled up to them, they attach to it, and it takes off.</summary>
public class State_FlyAbilityUnlock : State_UnlockItemOnTimelineTrigger
{
    const string RequestID = "FlyAbilityUnlock", EquipClip = "EquipWings";
    const float SnapSeconds = 0.25f;

    [Authored] QuickAnimComponent _wings;
    IActor? _heldUnit;
    Tween? _move, _turn;

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        ReleaseUnit();
    }

    protected override void OnTrigger(Collider collider, IActor? actor)
    {
        base.OnTrigger(collider, actor);
        StartRoutine(FitWings(actor!));
    }

    IEnumerator FitWings(IActor unit)
    {
        _heldUnit = unit;
        unit.Hold(Actor, RequestID);
        _move = unit.MovementTransform.MoveTo(_wings.transform.Position, SnapSeconds);
        _turn = unit.MovementTransform.TurnTo(0, SnapSeconds);
        _wings.Play(EquipClip);
        while (_wings.IsPlaying && BrixGameStateProvider.IsPlayerReleased) yield return Wait.Frame;

        ReleaseUnit();
        for (var frame = 0; frame < 3; frame++) yield return Wait.Frame;
        _wings.sceneObject.SetActive(false);
        Item.GetDataSet<DS_LockedItem>().Lock!.Unlock();
        DS_GameCloudSyncPersistent.GlobalSingle.RequestUpload(RequestID);
        for (var frame = 0; frame < 4; frame++) yield return Wait.Frame;

        if (!BrixGameStateProvider.IsPlayerReleased) yield break;
        var abilities = unit.GetDataSet<IAbilityUserService>();
        abilities.AddAbility(Item);
        abilities.TryUseAbility(Item, null);
    }

    void ReleaseUnit()
    {
        _move?.Kill();
        _turn?.Kill();
        _heldUnit?.LetGo(Actor, RequestID);
        (_heldUnit, _move, _turn) = (null, null, null);
    }
}
