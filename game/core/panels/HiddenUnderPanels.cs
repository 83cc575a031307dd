namespace Blastrix;

/// <summary>Hides what would peek out from behind a panel, or has its texts where the panel has its own, while one of these layers shows a panel.</summary>
public class HiddenUnderPanels : FadingGroup
{
    [Authored] GenericKey[] _higherLayers = [];

    protected override bool IsInTheWay
    {
        get
        {
            foreach (var layer in _higherLayers)
                if (GlobalDataSets.TryGetDataSet<ToggleableGroupDataSet>(layer.ID, out var panels) && panels.OpenedOrOpening is not null) return true;
            return false;
        }
    }
}
