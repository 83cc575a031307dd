namespace Blastrix;

/// <summary>An event as an item: its icon, its reward, and the map on which it is played.</summary>
public class SOContext_EventMap : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<DS_ItemIconGetter> _iconGetter = new();
    /// <summary>The reward that is shown on the event's card.</summary>
    [Authored] DSInstaller<DS_GivenItem> _givenItem = new();
    [Authored] DSInstaller<DS_EventMapItem> _eventMapItem = new();

    public override IDataSetInstaller[] GetInstallers() => [_iconGetter, _givenItem, _eventMapItem];
}

public class DS_EventMapItem : DataSet
{
    public ItemKeyProvider LoadedMap;
    public string Description = "";
    public string EventName = "";
    /// <summary>How to play, for the entrance panel.</summary>
    public string Instructions = "";
    /// <summary>The panel that follows the entrance. If empty, the unit is released at once.</summary>
    public string NextPanel = "";
    /// <summary>The picture at the top of the event's card.</summary>
    public Sprite? Picture;
}
