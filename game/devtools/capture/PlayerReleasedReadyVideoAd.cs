namespace Blastrix.VideoAd;

/// <summary>Base class for steps that act one frame after the release, when the unit's states have settled.</summary>
public abstract class PlayerReleasedReadyVideoAd : VideoAdBaseClass
{
    protected sealed override async Task PlayAction(CancellationToken end)
    {
        await Wait.Frame.For(end);
        await OnPlayerReleased(end);
    }

    protected abstract Task OnPlayerReleased(CancellationToken end);
}

/// <summary>Base class for steps that change the player's unit, unless another one is set.</summary>
public abstract class OtherUnitVideoAd : PlayerReleasedReadyVideoAd
{
    [Authored] Actor? _switchedBlastrixActor;

    protected async Task<Actor> PreparedUnit(CancellationToken end)
    {
        var unit = _switchedBlastrixActor ?? BRIXPlayerHelper_Blastrix.BlastrixActor!;
        while (!unit.IsInitialized) await Wait.Frame.For(end);
        return unit;
    }
}

/// <summary>Moves a unit to a point, and holds it until it is there.</summary>
public class MoveBlastrixToVideoAd : OtherUnitVideoAd
{
    const string Request = "VideoAd_MoveBlastrix";

    [Authored] Transform _movedPoint;
    [Authored] float _moveDuration = 1;
    [Authored] Ease _ease;
    Actor? _frozenBlastrixActor;
    Tween? _move;

    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        ClearLast();
    }

    protected override async Task OnPlayerReleased(CancellationToken end)
    {
        ClearLast();
        var unit = _frozenBlastrixActor = await PreparedUnit(end);
        unit.GetDataSet<IBlastrixMovementController>().RequestFreezeMovement(Request, resetVelocity: true);
        _move = unit.MovementTransform.MoveTo(_movedPoint.Position, _moveDuration).Eased(_ease);
        await Wait.Seconds(_moveDuration).For(end);
        ClearLast();
    }

    // The tween would go on dragging the released unit.
    void ClearLast()
    {
        _move?.Kill();
        if (_frozenBlastrixActor.IsAlive()) _frozenBlastrixActor.GetDataSet<IBlastrixMovementController>().RequestUnFreezeMovement(Request);
        (_move, _frozenBlastrixActor) = (null, null);
    }
}

/// <summary>Puts a skin on a unit, in another size.</summary>
public class SwitchToBlastrixVideoAd : OtherUnitVideoAd
{
    [Authored] float _skinScale = 1;
    [Authored] ItemKeyProvider _switchedBlastrix;
    DS_BlastrixSkinOwner? _skinOwner;

    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        _skinOwner?.onBeforeNewSkinInstanceBegin -= OnSkinInstanceBegin;
    }

    protected override async Task OnPlayerReleased(CancellationToken end)
    {
        var unit = await PreparedUnit(end);
        _skinOwner?.onBeforeNewSkinInstanceBegin -= OnSkinInstanceBegin;
        _skinOwner = unit.GetDataSet<DS_BlastrixSkinOwner>();
        _skinOwner.onBeforeNewSkinInstanceBegin += OnSkinInstanceBegin;
        unit.GetDataSet<IVar<ItemKeyProvider>>(SwitchToBlastrixSkinVideoAd.SkinVariable).Value = _switchedBlastrix;
    }

    void OnSkinInstanceBegin(IActor skin)
    {
        skin.transform.SetAllScale(_skinScale);
        _skinOwner!.onBeforeNewSkinInstanceBegin -= OnSkinInstanceBegin;
    }
}

/// <summary>Sets an attribute of the player's unit and its maximum.</summary>
public class SetPlayerBlastrixAttributeVideoAd : PlayerReleasedReadyVideoAd
{
    [Authored] BlastrixAttributeType _attributeType;
    [Authored] float _setValue;

    protected override Task OnPlayerReleased(CancellationToken end)
    {
        var attributes = BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBlastrixAttributeProvider>();
        var attribute = attributes.GetNumericAttribute(new UpgradeKeyGetter_BlastrixAttribute(_attributeType))!;
        (attribute.CurrentMax, attribute.Current) = (_setValue, _setValue);
        return Task.CompletedTask;
    }
}
