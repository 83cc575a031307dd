namespace Blastrix;

/// <summary>
/// Introduces a feature of the base once, by a popup. Popups and tutorials take turns: while one of them is running, all others wait until
/// their own button is entered again.
/// </summary>
public sealed class FeaturePopup(DS_MenuPanel menu, string id, SceneObject popup, BoolSyncVar isShown, DataSet record)
{
    const int FramesBeforePopup = 3;

    public bool IsDue => !isShown.Value && menu.MayIntroduce;

    /// <summary>Waits until the feature's button has found its place, because the popup's icon flies there when it closes.</summary>
    public IEnumerator ShowWithSmallDelay(RectTransform icon)
    {
        menu.MenuRunningTutorials.Add(id);
        for (var frame = 0; frame < FramesBeforePopup; frame++) yield return Wait.Frame;
        Open(icon, null);
    }

    public void Show(RectTransform icon, Action? onClosed = null)
    {
        menu.MenuRunningTutorials.Add(id);
        Open(icon, onClosed);
    }

    /// <summary>Call this when the feature's button exits, so that others can begin.</summary>
    public void Close()
    {
        menu.MenuRunningTutorials.Remove(id);
        popup.SetActive(false);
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
