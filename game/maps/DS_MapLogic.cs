namespace Blastrix;

/// <summary>All maps in display order, and whether a change between two of them has a loading screen.</summary>
public class DS_MapLogic : DataSet<DS_MapLogic>
{
    public ItemRepresentationList RegularMaps;
    public ItemRepresentationList DLCMaps;
    public ItemRepresentationList EventMaps;
    /// <summary>The player level from which the forest is for sale.</summary>
    public int ForestDLCOfferPlayerLevel = 5;
    public ItemKeyProvider? ForestDLCMapKey;
    bool _mapLoadingActive;

    public event Action<bool>? onMapLoadingActiveChanged;

    public bool MapLoadingActive { get => _mapLoadingActive; set => Change(ref _mapLoadingActive, value, onMapLoadingActiveChanged); }
}

public static class BrixMapStaticContent
{
    /// <summary>By prestige level.</summary>
    public static readonly float[] PrestigeMultipliers = [1, 1.5f, 2, 2.5f, 3];
}
