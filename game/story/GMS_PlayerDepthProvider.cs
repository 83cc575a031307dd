namespace Blastrix;

/// <summary>Provides the unit's depth, in world units and in displayed metres.</summary>
public class GMS_PlayerDepthProvider : GameModeMonoService<IPlayerDepthProvider>, IPlayerDepthProvider
{
    const float MetresPerUnit = 20;
    /// <summary>Below this depth the player falls much further than the map is deep.</summary>
    const float FallDepth = 740;
    const float FallLength = 20000;

    [Authored] DSGetter<IRigidbodyDataset2D> _playerRigidbodyDataset = new();
    DS_MapLoad _mapLoad = null!;
    DS_StoryFlowGlobal _storyFlowGlobal = null!;

    protected override IPlayerDepthProvider Service => this;

    public override void OnServiceBegin()
    {
        _mapLoad = DS_MapLoad.GlobalSingle;
        _storyFlowGlobal = DS_StoryFlowGlobal.GlobalSingle;
    }

    public override void OnServiceStop() { }

    public float GetPlayerRawDepth() => -(_playerRigidbodyDataset.Data ?? _playerRigidbodyDataset.GetDataSet(null))!.Position.Y;
    public float GetPlayerMultipliedDepth() => GetMultipliedDepth(GetPlayerRawDepth());
    public float GetMultipliedDepth(float depth) => depth * MetresPerUnit + (IsAfterRazivodFall(depth) ? FallLength : 0);
    public bool IsAfterRazivodFall(float depth) => depth > FallDepth && _storyFlowGlobal.PathOfCoreMap is { } map && _mapLoad.ActiveMap == map;
}
