namespace Blastrix;

public class GMS_PlayerDepthProvider : GameModeMonoService<IPlayerDepthProvider>, IPlayerDepthProvider
{
    const float MetresPerUnit = 20;
    /// <summary>From here the player falls much further than the map is deep.</summary>
    const float FallDepth = 740;
    const float FallLength = 20000;

    [Authored] DSGetter<IRigidbodyDataset2D> _playerRigidbodyDataset = new();
    DS_MapLoad _mapLoad = null!;
    DS_StoryFlowGlobal _storyFlowGlobal = null!;

    protected override IPlayerDepthProvider Service => this;

    public override void OnServiceBegin()
    {
        _mapLoad = DS_MapLoad.GlobalSingle;
        _storyFlowGlobal = GlobalDataSets.GetOrAddDataset<DS_StoryFlowGlobal>();
    }

    public override void OnServiceStop() { }

    public float GetPlayerRawDepth() => -(_playerRigidbodyDataset.Data ?? _playerRigidbodyDataset.GetDataSet(null))!.Position.Y;
    public float GetPlayerMultipliedDepth() => GetMultipliedDepth(GetPlayerRawDepth());
    public float GetMultipliedDepth(float depth) => depth * MetresPerUnit + (IsAfterRazivodFall(depth) ? FallLength : 0);
    public bool IsAfterRazivodFall(float depth) => depth > FallDepth && _storyFlowGlobal.PathOfCoreMap is { } map && _mapLoad.ActiveMap == map;
}

/// <summary>What the story has to know of the game.</summary>
public class DS_StoryFlowGlobal : DataSet<DS_StoryFlowGlobal>
{
    /// <summary>The map that leads to the core of the earth.</summary>
    public ItemKeyProvider? PathOfCoreMap;
}
