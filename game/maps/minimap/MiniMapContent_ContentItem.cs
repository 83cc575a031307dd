namespace Blastrix;

/// <summary>A content with the icon of an item, which depends on whether the player has discovered the item.</summary>
public class MiniMapContent_ContentItem : MiniMapContent
{
    public DS_MiniMapContentItem? MiniMapContentItem { get; set; }

    /// <summary>Null until the item is set, which happens after the added event.</summary>
    public override SceneObject? MiniMapPanelBlueprint =>
        MiniMapContentItem?.BlueprintFor(DS_MiniMapGlobalPersistent.GlobalSingle.IsItemDiscovered(ContentID!, false));

    public override void Clear()
    {
        base.Clear();
        MiniMapContentItem = null;
    }
}

/// <summary>An item's icons on the minimap panel.</summary>
public class DS_MiniMapContentItem : DataSet
{
    public SceneObject? DiscoveredBlueprint, UnDiscoveredBlueprint;

    public SceneObject? BlueprintFor(bool isDiscovered) => isDiscovered ? DiscoveredBlueprint : UnDiscoveredBlueprint;
}
