namespace Blastrix;

/// <summary>
/// Shows all items that the player is given during a run, below their open box if they are from one, until the player closes the panel.
/// </summary>
public class State_InGameObtainedPanel : InRunPresenterState
{
    static readonly Wait AfterChestOpenedDelay = Wait.Seconds(1);

    [Authored] Button _closeButton;
    [Authored] Transform _spawnParent;
    [Authored] RectTransform _resizedContainer;
    /// <summary>The frame's height with and without a box.</summary>
    [Authored] float _hasChestSize = 350, _hasNoChestSize = 250;
    /// <summary>The number of cards per row. Each additional row makes the frame higher.</summary>
    [Authored] int _cardsInRow = 6;
    [Authored] float _rowHeight;

    protected override int Priority => ObtainedRequestPriorities.InGameObtainedPanel;

    protected override int CountToTake(ItemObtainShowRequest request) => request.ItemKeyProviderCountPackArray.Count;

    protected override IEnumerator Present(ItemKeyProviderCountPack[] packs, DS_ItemBox? box)
    {
        _closeButton.IsInteractable = false;
        var height = (box is null ? _hasNoChestSize : _hasChestSize) + (packs.Length - 1) / _cardsInRow * _rowHeight;
        _resizedContainer.SizeDelta = _resizedContainer.SizeDelta with { Y = height };
        if (box is not null && SpawnChest(box) is { } chest)
        {
            yield return null;
            chest.GetService<ChestDisplayService>().OpenChestImmediate();
            yield return AfterChestOpenedDelay;
        }
        foreach (var pack in packs) PopUp(pack, _spawnParent, scale: 1);
        _closeButton.IsInteractable = true;
    }
}
