namespace Norvane;

/// <summary>The positions of the current and the last hit on an actor.</summary>
public class PositionalHittableObjectData : DataSet
{
    bool _hasIncomingHit;
    PositionalEffectData _latestIncomingHit;
    PositionalEffectData _latestHitData;

    public event Action<IDataSetContext?, bool, bool>? onHasIncomingAttackChanged;
    /// <summary>Raised for every hit, even if it equals the last one.</summary>
    public event Action<IActor?, PositionalEffectData, PositionalEffectData>? onLatestIncomingHitDataChanged;
    /// <inheritdoc cref="onLatestIncomingHitDataChanged"/>
    public event Action<IActor?, PositionalEffectData, PositionalEffectData>? onLatestHitDataChanged;

    public bool HasIncomingHit { get => _hasIncomingHit; set => Change(ref _hasIncomingHit, value, onHasIncomingAttackChanged); }

    public PositionalEffectData LatestIncomingHit
    {
        get => _latestIncomingHit;
        set
        {
            var old = _latestIncomingHit;
            _latestIncomingHit = value;
            onLatestIncomingHitDataChanged?.Invoke(Actor, old, value);
        }
    }

    public PositionalEffectData LatestHitData
    {
        get => _latestHitData;
        set
        {
            var old = _latestHitData;
            _latestHitData = value;
            onLatestHitDataChanged?.Invoke(Actor, old, value);
        }
    }
}
