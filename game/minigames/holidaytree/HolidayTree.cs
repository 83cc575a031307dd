namespace Blastrix;

/// <summary>The weeks in which there is a tree beside the home station, and ornaments are hidden in the mine.</summary>
public static class HolidaySeason
{
    const int LastDay = 6;

    public static bool IsOn => Clock.UtcTime is { Month: 12 } or { Month: 1, Day: <= LastDay };
}

/// <summary>The holiday tree beside the home station.</summary>
public class HolidayTree : HomeGroundThing
{
    /// <summary>The bar and the prizes, which the base's menu shows.</summary>
    [Authored] RectTransform _sheet;
    static readonly Wait _checkInterval = Wait.RealSeconds(5);

    protected override void WhenEnabled()
    {
        base.WhenEnabled();
        DataSetRegistry<HolidayTree>.ShareData(null, this);
        StartRoutine(WatchDate());
    }

    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        DataSetRegistry<HolidayTree>.UnShareData(null, this);
    }

    protected override void WhenDestroyed()
    {
        if (_sheet.IsAlive()) Objects.Destroy(_sheet.sceneObject);
    }

    /// <summary>Shows the sheet in that place of the menu, or returns it with null.</summary>
    public void LendSheet(Transform? place)
    {
        var parent = IsThere && place is not null ? place : _thing.transform;
        if (_sheet.IsAlive() && _sheet.Parent != parent) _sheet.SetParent(parent, false);
    }

    IEnumerator WatchDate()
    {
        while (true)
        {
            _thing.SetActive(HolidaySeason.IsOn);
            yield return _checkInterval;
        }
    }
}

/// <summary>
/// Hangs the player's ornaments on the tree. Its prizes are hidden with Escape, or when the player leaves the base.
/// </summary>
public class HolidayTreeButton : HomeGroundButton<HolidayTree>
{
    [Authored] EventField _startXmasSequenceEvent = new(), _hideProgressBarEvent = new();
    /// <summary>Only active while the bar is shown.</summary>
    [Authored] Button _hide;
    [Authored] Transform _sheetPlace;

    protected override void WhenEnabled()
    {
        base.WhenEnabled();
        _hide.Clicked += HideBar;
    }

    protected override void WhenDisabled()
    {
        base.WhenDisabled();
        _hide.Clicked -= HideBar;
        HideBar();
        DataSetRegistry<HolidayTree>.TryGetGlobalData()?.LendSheet(null);
    }

    protected override void WhenLateTicked()
    {
        base.WhenLateTicked();
        DataSetRegistry<HolidayTree>.TryGetGlobalData()?.LendSheet(_sheetPlace);
    }

    protected override void OnClicked()
    {
        _startXmasSequenceEvent.Raise(null);
        _hide.sceneObject.SetActive(true);
    }

    void HideBar()
    {
        _hide.sceneObject.SetActive(false);
        _hideProgressBarEvent.TryRaise(null);
    }
}
