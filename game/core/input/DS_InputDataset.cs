namespace Blastrix;

/// <summary>
/// How a unit is being steered, whoever steers: the player's finger, a copied player, a scripted sequence. Everything that
/// moves or aims reads it here.
/// </summary>
public class DS_InputDataset : DataSet
{
    const float SamePlaceWithin = 1e-10f;

    bool _hasInput, _hasDirectionalInput;
    Vector3 _inputWorldPosition;

    /// <summary>The unit, the value before, the value now.</summary>
    public event Action<IActor, bool, bool>? onHasInputChanged;
    public event Action<IActor, bool, bool>? onHasDirectionalInputChanged;
    public event Action<IActor, Vector3, Vector3>? onInputWorldPositionChanged;

    public Vector2 InputDirection { get; set; }

    /// <summary>How far the stick is pushed, from 0 to 1.</summary>
    public float Input { get; set; }

    /// <summary>Direction and strength in one; after a release it glides back to zero.</summary>
    public Vector2 TwoDimensionalInput { get; set; }

    /// <summary>Whether a finger is down.</summary>
    public bool HasInput
    {
        get => _hasInput;
        set => Change(ref _hasInput, value, onHasInputChanged);
    }

    /// <summary>Whether the last touch was taken away, as by a panel, instead of let go. Then it must fire nothing.</summary>
    public bool WasCutShort { get; set; }

    /// <summary>Whether it points anywhere.</summary>
    public bool HasDirectionalInput
    {
        get => _hasDirectionalInput;
        set => Change(ref _hasDirectionalInput, value, onHasDirectionalInputChanged);
    }

    /// <summary>The point of the world under the finger, where tapping steers.</summary>
    public Vector3 InputWorldPosition
    {
        get => _inputWorldPosition;
        set
        {
            var old = _inputWorldPosition;
            if ((value - old).LengthSquared() < SamePlaceWithin) return;
            _inputWorldPosition = value;
            onInputWorldPositionChanged?.Invoke(Actor!, old, value);
        }
    }
}

public class MNF_Input : TemplateSingleDataManifest<DS_InputDataset>;
