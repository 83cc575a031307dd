namespace Blastrix;

/// <summary>Hides a layer of panels while one of a higher layer is open, since both have their texts in the middle of the screen.</summary>
public class HiddenUnderPanels : FadingGroup
{
    [Authored] GenericKey _higherLayer = null!;
    ToggleableGroupDataSet? panels;

    protected override bool IsInTheWay =>
        (panels is not null || GlobalDataSets.TryGetDataSet(_higherLayer.ID, out panels)) && panels.OpenedOrOpening is not null;
}
