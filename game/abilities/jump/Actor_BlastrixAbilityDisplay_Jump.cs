namespace Blastrix;

/// <summary>
/// The jump's button. Its key jumps at once, and so does a click in an <see cref="InstantJumpArea"/>. Elsewhere, a click arms the jump and shows
/// that it waits for a touch. A second click puts it away, and so does steering on without jumping.
/// </summary>
public class Actor_BlastrixAbilityDisplay_Jump : Actor_BlastrixAbilityDisplay
{
    /// <summary>Nobody steers longer than that just to let go at the right place, so the player has forgotten the jump.</summary>
    const float LongestRunUp = 8;

    [Authored] DSGetter<IBlastrixJumpservice> _jumpService = new();
    [Authored] SceneObject _container;
    [Authored] SceneObject _readyToJump;
    bool _waitingForJump;

    BlastrixAbility_Jump? Jump => BlastrixAbilityActor as BlastrixAbility_Jump;
    bool IsKeyPress => Keyboard.WasPressed(SkillButton.Key);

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
        if (!_waitingForJump) base.OnSkillButton();
        else if (IsKeyPress) Jump?.InstantJumpTriggered = true;
        else Jump?.PutAway();
    }

    protected override void OnBeforeUse()
    {
        base.OnBeforeUse();
        // With the mouse, the jump waits so that the player can first steer. With keys, that is possible at the same time.
        if (IsKeyPress) Jump?.InstantJumpTriggered = true;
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
        StartRoutine(WaitForJump());
    }

    // A jump that is cancelled or put away raises no event.
    IEnumerator WaitForJump()
    {
        for (var steered = 0f; Jump is { IsAbilityActive: true } jump; steered = Touches.Steering is null ? 0 : steered + Clock.Delta)
        {
            if (steered > LongestRunUp) jump.PutAway();
            yield return Wait.Frame;
        }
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
