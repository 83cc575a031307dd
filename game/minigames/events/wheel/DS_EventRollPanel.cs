namespace Blastrix;

/// <summary>The wheel that selects an event.</summary>
public class DS_EventRollPanel : DataSet
{
    /// <summary>Seconds at full speed, and until the wheel stands still.</summary>
    public float RollDuration = 1, RollSlowDownDuration = 1;
    /// <summary>In degrees per second.</summary>
    public float RollSpeed = 180;
    /// <summary>The maximum variation of the speed, as a share.</summary>
    public float RollSpeedRandomness = 0.25f;
    public RectTransform RollTransform;
    /// <summary>The share of the speed while the wheel slows down.</summary>
    public AnimationCurve RollSlowDownCurve = AnimationCurve.Linear(0, 1, 1, 0);
    /// <summary>Played when the wheel stops.</summary>
    public TweenClipPlayer RollMoveUp;
    public SceneObject RollResultExplanationContainer;
    /// <summary>One on each segment, with its up direction pointing outwards.</summary>
    public RectTransform[] RollPoints = [];
    bool _isRolling;
    int _selectedIndex;

    public event Action<IActor, bool>? onIsRollingChanged;
    /// <summary>Arguments: actor, old index, new index.</summary>
    public event Action<IActor, int, int>? onSelectedIndexChanged;

    public float CurrentRollSpeed { get; set; }

    public bool IsRolling
    {
        get => _isRolling;
        set
        {
            if (_isRolling == value) return;
            _isRolling = value;
            onIsRollingChanged?.Invoke(Actor!, value);
        }
    }

    public int SelectedIndex
    {
        get => _selectedIndex;
        set
        {
            if (_selectedIndex == value) return;
            var old = _selectedIndex;
            _selectedIndex = value;
            onSelectedIndexChanged?.Invoke(Actor!, old, value);
        }
    }
}

public class MNF_EventRollPanel : TemplateSingleDataManifest<DS_EventRollPanel>;
