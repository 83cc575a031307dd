namespace Blastrix;

/// <summary>A find that exists only once.</summary>
public interface IUniqueTerrainSpawned
{
    /// <summary>The ID under which it is recorded when collected. Null until its actor is initialized.</summary>
    string? UniqueID { get; }
    ItemKeyProviderCountPackArray GivenItems { get; set; }
}

public abstract class Actor_UniqueTerrainSpawned : Actor, IUniqueTerrainSpawned
{
    DS_RadarDetectable? _radarDetectable;

    public virtual string? UniqueID => !IsInitialized ? null : string.IsNullOrEmpty(CategoryID) ? ActorID : $"{CategoryID}_{ActorID}";
    public abstract ItemKeyProviderCountPackArray GivenItems { get; set; }
    /// <summary>True until the sonar has detected it.</summary>
    public bool IsBuried => _radarDetectable is { IsDetected: false };

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet<IUniqueTerrainSpawned>(this);
        _radarDetectable = TryGetDataSet<DS_RadarDetectable>();
    }
}
