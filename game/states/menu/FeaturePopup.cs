namespace Blastrix;

/// <summary>
/// Introduces a feature of the base once, by a popup. Popups and tutorials take turns: while one of them is running, all others wait until
/// their own button is entered again.
/// </summary>
public sealed class FeaturePopup(DS_MenuPanel menu, string id, SceneObject popup, BoolSyncVar isShown, DataSet record)
{
    const int FramesBeforePopup = 3;

    bool _isRunning;

    public bool IsDue => !isShown.Value && menu.MayIntroduce;

    /// <summary>Waits until the feature's button has found its place, because the popup's icon flies there when it closes.</summary>
    public IEnumerator ShowWithSmallDelay(RectTransform icon)
    {
        Begin();
        for (var frame = 0; frame < FramesBeforePopup; frame++) yield return Wait.Frame;
        Open(icon, null);
    }

    public void Show(RectTransform icon, Action? onClosed = null)
    {
        Begin();
        Open(icon, onClosed);
    }

    /// <summary>
    /// Call this when the feature's button exits, so that others can begin. It leaves the popup alone if another button of the feature
    /// shows it.
    /// </summary>
    public void Close()
    {
        if (!_isRunning) return;
        _isRunning = false;
        menu.MenuRunningTutorials.Remove(id);
        popup.SetActive(false);
    }

    void Begin()
    {
        _isRunning = true;
        menu.MenuRunningTutorials.Add(id);
    }

    void Open(RectTransform icon, Action? onClosed)
    {
        isShown.Value = true;
        record.SaveData(null);
        popup.GetComponent<MenuItemUnlockedPopup>()!.Show(icon, () =>
        {
            Close();
            onClosed?.Invoke();
        });
    }
}

public static class MenuPanels
{
    /// <summary>
    /// Finds the menu of a button that a slot has spawned. The slot's actor has no user, so this looks through the hierarchy.
    /// </summary>
    public static DS_MenuPanel FindAbove(this DSGetter<DS_MenuPanel> menu, Component button) =>
        menu.GetDataSet(button.GetComponentInParent<MNF_MenuPanel>()!.GetComponent<IActor>())!;
}
