namespace Blastrix;

/// <summary>An ability button that competes for one of the HUD's slots, and is only visible while it has one.</summary>
public class Actor_BlastrixAbilityDisplay_SlotTargeted : Actor_BlastrixAbilityDisplay
{
    [Authored] SceneObject _container;
    [Authored] UISlotContainer _slotContainer;
    [Authored] int _priority;
    /// <summary>The key of each slot.</summary>
    [Authored] Key[] _slotKeys = [];
    UISlotRequester? _slotRequester;

    protected override void OnStop()
    {
        base.OnStop();
        ReleaseSlot();
    }

    protected override void EvaluateDisplay()
    {
        if (!IsUnlocked || BlastrixAbilityActor is null) ReleaseSlot();
        else if (_slotRequester is null)
        {
            _slotRequester = new(_priority, MoveTo, MoveTo, () => _container.SetActive(false));
            _slotContainer.RequestSlot(_slotRequester, out _);
        }
        base.EvaluateDisplay();
    }

    void MoveTo(RectTransform slot)
    {
        transform.Position = slot.Position;
        SkillButton.Key = _slotKeys.ElementAtOrDefault(_slotContainer.Slots.ToList().IndexOf(slot));
        _container.SetActive(true);
    }

    void ReleaseSlot()
    {
        _slotContainer.ReleaseSlot(_slotRequester);
        _slotRequester = null;
        _container.SetActive(false);
    }
}
