namespace Blastrix;

/// <summary>
/// The jump's button. A click arms the jump and shows that it waits for a touch, or for a second click. The button's key jumps at once.
/// </summary>
public class Actor_BlastrixAbilityDisplay_Jump : Actor_BlastrixAbilityDisplay
{
    [Authored] DSGetter<IBlastrixJumpservice> _jumpService = new();
    [Authored] SceneObject _container;
    [Authored] SceneObject _readyToJump;
    bool _waitingForJump;

    protected override void OnBegin()
    {
        _jumpService.GetDataSet(this);
        base.OnBegin();
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopWaiting();
    }

    protected override void OnSkillButton()
    {
        if (_waitingForJump && BlastrixAbilityActor is BlastrixAbility_Jump jump) jump.InstantJumpTriggered = true;
        else base.OnSkillButton();
    }

    protected override void OnBeforeUse()
    {
        base.OnBeforeUse();
        // With the mouse, the jump waits so that the player can first steer. With keys, that is possible at the same time.
        if (Keyboard.WasPressed(SkillButton.Key) && BlastrixAbilityActor is BlastrixAbility_Jump jump) jump.InstantJumpTriggered = true;
        _waitingForJump = true;
        _jumpService.Required.OnJump += OnJump;
    }

    protected override void EvaluateDisplay()
    {
        _container.SetActive(IsUnlocked);
        _readyToJump.SetActive(_waitingForJump);
        if (!_waitingForJump)
        {
            base.EvaluateDisplay();
            return;
        }
        StopAllRoutines();
        BlastrixAbilityDisplay.Show(null);
        StartRoutine(WatchForCancel());
    }

    // A jump that is cancelled while it waits raises no event.
    IEnumerator WatchForCancel()
    {
        while (BlastrixAbilityActor is { IsAbilityActive: true }) yield return Wait.Frame;
        OnJump();
    }

    void OnJump()
    {
        StopWaiting();
        Refresh();
    }

    void StopWaiting()
    {
        _waitingForJump = false;
        _jumpService.Data?.OnJump -= OnJump;
    }
}
