namespace Blastrix;

/// <summary>Shows a type of box and its value as a bar of cells.</summary>
public class ItemBoxInfoDisplay : Component, ILoadableSafeItemKeyOwner
{
    [Authored] LoadableSafeItemKeyPicker _itemKey = new();
    [Authored] Mono_ItemIcon _itemIcon;
    [Authored] BlastrixPowerBarElement[] _valueCells = [];

    protected override void WhenEnabled()
    {
        var box = _itemKey.ItemKeyProvider!;
        _itemIcon.Configure(box, "Default");
        var filledCells = box.GetDataSet<DS_ItemBox>().ValuePercentageForDisplay * _valueCells.Length;
        for (var i = 0; i < _valueCells.Length; i++)
        {
            var fill = (filledCells - i).Clamp01();
            _valueCells[i].SetActive(fill > 0);
            _valueCells[i].FillAmount = fill;
        }
    }
}
