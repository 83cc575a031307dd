/*
 * Fills in a prize's texts and icon with SetPrize and then shows it as locked or unlocked.
 * SetPrize doesn't touch the two state objects, so SetLocked or SetUnlocked has to follow it.
 */
namespace Blastrix;

/// <summary>A prize on the score panel: its item and the score that it takes.</summary>
public class PinballPrizeVisualElement : Component
{
    /// <summary>Up to this count, the text begins with an x.</summary>
    const int LargestWithX = 100;

    [Authored] Mono_ItemIcon? _itemIcon;
    [Authored] Label? _countText, _scoreTargetText;
    [Authored] SceneObject? _locked, _unlocked;
    bool _isUnlocked;

    public static string FormatCount(int count) => (count <= LargestWithX ? "x" : "") + ((long)count).FormatNumber(2);

    public void SetPrize(ItemKeyProviderCountPack prize, double scoreTarget)
    {
        _isUnlocked = false;
        _scoreTargetText?.Text = DS_PinballGlobal.FormatScore(scoreTarget);
        _countText?.Text = FormatCount(prize.Count);
        if (prize.ItemKey is { } item) _itemIcon?.Configure(item, "Default");
    }

    public void SetLocked()
    {
        _isUnlocked = false;
        _locked?.SetActive(true);
        _unlocked?.SetActive(false);
    }

    public void SetUnlocked()
    {
        // The panel calls this again at each score change, and without this check the punch would
        // restart every time.
        if (_isUnlocked) return;
        _isUnlocked = true;
        if (_unlocked is null) return;
        _unlocked.SetActive(true);
        // Ends a punch that is still running and restores the scale, so that the new one starts
        // from full size.
        Tweens.Kill(_unlocked.transform);
        _unlocked.transform.LocalScale = Vector3.One;
        _unlocked.transform.PunchScale(new(0.2f), 0.5f);
    }
}
