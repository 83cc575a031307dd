namespace Blastrix;

/// <summary>Provides the unit's depth, in world units and in displayed metres.</summary>
public class GMS_PlayerDepthProvider : GameModeMonoService<IPlayerDepthProvider>, IPlayerDepthProvider
{
    [Authored] DSGetter<IRigidbodyDataset2D> _playerRigidbodyDataset = new();

    protected override IPlayerDepthProvider Service => this;

    public override void OnServiceBegin() { }
    public override void OnServiceStop() { }

    public float GetPlayerRawDepth() => -(_playerRigidbodyDataset.Data ?? _playerRigidbodyDataset.GetDataSet(null))!.Position.Y;
    public float GetPlayerMultipliedDepth() => GetMultipliedDepth(GetPlayerRawDepth());
    public float GetMultipliedDepth(float depth) => depth * Metres.PerUnit;
}
