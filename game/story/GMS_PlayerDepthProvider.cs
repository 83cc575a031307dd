namespace Blastrix;

/// <summary>Provides the unit's depth, in world units and in displayed metres.</summary>
public class GMS_PlayerDepthProvider : GameModeMonoService<IPlayerDepthProvider>, IPlayerDepthProvider
{
    /// <summary>Below this depth of the map with the core, the player has fallen much further than the map is deep.</summary>
    const float FallDepth = 740;
    /// <summary>In metres.</summary>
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
    public float GetMultipliedDepth(float depth) => depth * Metres.PerUnit + (IsAfterRazivodFall(depth) ? FallLength : 0);
    public bool IsAfterRazivodFall(float depth) => depth > FallDepth && _mapLoad.ActiveMap == _storyFlowGlobal.PathOfCoreMap;
}
