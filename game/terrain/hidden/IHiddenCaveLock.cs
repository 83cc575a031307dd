namespace Blastrix;

/// <summary>What the player must satisfy before a revealed cave opens. The cave finds it in its own data.</summary>
public interface IHiddenCaveLock
{
    /// <summary>Offers the way to open the cave; the callback comes when that is done.</summary>
    void ShowButton(Action onCollected);
    void HideButton();
    void OnCaveCollected();
}
