namespace Norvane;

/// <summary>Where its actor is being hit, and where it was hit last.</summary>
public class PositionalHittableObjectData : DataSet
{
    bool _hasIncomingHit;
    PositionalEffectData _latestIncomingHit;
    PositionalEffectData _latestHitData;

    public event Action<IDataSetContext?, bool, bool>? onHasIncomingAttackChanged;
    /// <summary>Raised with every hit, also with one that equals the last.</summary>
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
