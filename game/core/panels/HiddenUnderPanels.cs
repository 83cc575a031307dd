namespace Blastrix;

/// <summary>
/// Hides a widget while one of the given layers shows a panel, because it would stick out behind the panel or repeat its texts.
/// </summary>
public class HiddenUnderPanels : FadingGroup
{
    [Authored] GenericKey[] _higherLayers = [];

    protected override bool IsInTheWay => IsCovered;

    public bool IsCovered
    {
        get
        {
            foreach (var layer in _higherLayers)
                if (GlobalDataSets.TryGetDataSet<ToggleableGroupDataSet>(layer.ID, out var panels) && panels.OpenedOrOpening is not null)
                    return true;
            return false;
        }
    }
}
