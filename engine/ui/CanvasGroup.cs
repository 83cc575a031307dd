namespace Engine;

/// <summary>Fades a part of a canvas and controls its input. The alphas of nested groups are multiplied.</summary>
public sealed class CanvasGroup : Component
{
    [Authored] float _alpha = 1;
    [Authored] bool _isInteractable = true;
    [Authored] bool _blocksInput = true;
    [Authored] bool _ignoresParentGroups;

    public float Alpha { get => _alpha; set => Change(ref _alpha, Math.Clamp(value, 0, 1)); }
    /// <summary>Whether the widgets inside are enabled. If not, they still block presses.</summary>
    public bool IsInteractable { get => _isInteractable; set => Change(ref _isInteractable, value); }
    /// <summary>Whether the graphics inside can be pressed at all. Otherwise, presses go through.</summary>
    public bool BlocksInput { get => _blocksInput; set => Change(ref _blocksInput, value); }
    public bool IgnoresParentGroups { get => _ignoresParentGroups; set => Change(ref _ignoresParentGroups, value); }

    /// <summary>Returns whether all groups from here up allow interaction.</summary>
    internal static bool AllowInteraction(Transform? at)
    {
        for (; at is not null; at = at.Parent)
            if (at is RectTransform { canvasGroup: { } group })
            {
                if (!group._isInteractable) return false;
                if (group._ignoresParentGroups) return true;
            }
        return true;
    }

    void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        if (transform is RectTransform { canvasGroup: not null } rect) Canvas.MarkOrderChanged(rect);
    }

    protected internal override void WhenEnabled()
    {
        if (transform is not RectTransform rect) return;
        rect.canvasGroup = this;
        Canvas.MarkOrderChanged(rect);
    }

    protected internal override void WhenDisabled()
    {
        if (transform is not RectTransform rect) return;
        rect.canvasGroup = null;
        Canvas.MarkOrderChanged(rect);
    }
}
