/*
 * Points a gun every update while the state runs, and keeps its user in flight. Entering stores
 * the gun's scale, which Aim mirrors and leaving restores. The last direction is kept for frames
 * with neither a target nor steering input.
 */
namespace Blastrix;

/// <summary>On a gun: keeps the unit flying, and aims at the first member of a group, or else in the steering direction.</summary>
public class State_FlyingGunFightController : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_BlastrixUsableItemLauncher> _gunDisplayDataset = new();
    [Authored, Resolved] DSGetter<IBlastrixFlyService> _flyService = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] GenericKey _targetGroupKey;
    [Resolved] public DSGetter<DS_InputDataset> PlayerInput = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);

    UniqueActorListDataSet _targetGroup = null!;
    Vector3 _initialScale;
    Vector2 _lastDir;

    protected override void OnEnter()
    {
        base.OnEnter();
        _targetGroup = ActorUtility.GetOrCreateActorGroupList(_targetGroupKey.ID);
        _initialScale = Actor.transform.LocalScale;
        RegisterUpdate(UpdateMode.Update, Aim);
        StartRoutine(TakeOff());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _flyService.Required.DeactivateFly(Actor);
        Actor.transform.LocalScale = _initialScale;
    }

    IEnumerator TakeOff()
    {
        // Flight starts one frame after entry; leaving earlier stops this routine, so it cannot
        // take off late.
        yield return Wait.Frame;
        _flyService.Required.ActivateFly(Actor);
    }

    void Aim()
    {
        if (!IsRunning || !_gunDisplayDataset.Required.IsControlable) return;
        var gun = Actor.transform;
        if (_targetGroup.Count > 0) _lastDir = gun.Position.XY().DirectionTo(CentreOf(_targetGroup[0].MovementTransform));
        else if (PlayerInput.Required.HasDirectionalInput) _lastDir = PlayerInput.Required.InputDirection;

        // Before there has been any direction, the gun points right.
        var direction = _lastDir == default ? Vector2.UnitX : _lastDir;
        gun.Up = direction.XYZ();
        // Mirrors from the stored scale, so repeated updates do not flip it back and forth.
        // Straight up has an X of 0 and counts as mirrored.
        gun.LocalScale = direction.X > 0 ? _initialScale : _initialScale.WithX(-_initialScale.X);
    }

    /// <summary>
    /// Aims at the middle of the collider, or at the target's position if it has none.
    /// </summary>
    static Vector2 CentreOf(Transform target) => (target.GetComponent<Collider>()?.Bounds.Center ?? target.Position).XY();
}
