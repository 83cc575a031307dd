namespace Blastrix;

/// <summary>The one button that all chamber gates share.</summary>
public interface IAttackLayerGateButton
{
    void ShowAttackAvailable(Transform followTarget, Action onClicked);
    void ShowAttackCompleted(Transform followTarget);
    void ShowAbilityRequired(Transform followTarget, ItemKeyProvider requiredItemKey);
    void Hide();
}

public class Actor_AttackLayerGateButton : WorldButtonActor<IAttackLayerGateButton>, IAttackLayerGateButton
{
    [Authored] List<SceneObject> _availableVisuals = [], _completedVisuals = [], _abilityRequiredVisuals = [];
    [Authored] Mono_ItemIcon _abilityRequiredIcon;
    Action? _currentOnClicked;

    protected override void OnStop()
    {
        base.OnStop();
        _currentOnClicked = null;
    }

    public void ShowAttackAvailable(Transform followTarget, Action onClicked) => Show(_availableVisuals, followTarget, onClicked);
    public void ShowAttackCompleted(Transform followTarget) => Show(_completedVisuals, followTarget, null);

    public void ShowAbilityRequired(Transform followTarget, ItemKeyProvider requiredItemKey)
    {
        Show(_abilityRequiredVisuals, followTarget, null);
        _abilityRequiredIcon.Configure(requiredItemKey, "Default");
    }

    public void Hide()
    {
        _currentOnClicked = null;
        if (FollowingButton.IsActive) FollowingButton.Deactivate();
    }

    protected override void OnPressed() => _currentOnClicked?.Invoke();

    void Show(List<SceneObject> visuals, Transform followTarget, Action? onClicked)
    {
        _currentOnClicked = onClicked;
        _button.IsInteractable = onClicked is not null;
        foreach (var group in (List<SceneObject>[])[_availableVisuals, _completedVisuals, _abilityRequiredVisuals])
            group.SetActiveAll(group == visuals);
        FollowingButton.Activate(followTarget);
    }
}
