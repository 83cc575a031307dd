namespace Blastrix;

/// <summary>A condition for opening a revealed cave. The cave finds it among its own data sets.</summary>
public interface IHiddenCaveLock
{
    /// <summary>Shows a button for opening the cave. Calls back when the condition is met.</summary>
    void ShowButton(Action onCollected);
    void HideButton();
    void OnCaveCollected();
}
