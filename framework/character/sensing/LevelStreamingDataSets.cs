/*
 * Holds both sides of distance-based level streaming: the centre's detectors and element lists,
 * and the range flags of each piece. The runner state activates the detectors, fills the lists and
 * sets the flags. A flag that really changes updates its actor's tag and raises events, which
 * start or stop the piece's own range states.
 */
namespace Norvane;

/// <summary>The centre around which level pieces are loaded, and the pieces within each of its three ranges.</summary>
public class TarvosSimpleLevelStreamerDataSet : DataSet
{
    /// <summary>
    /// All three detectors must be assigned, because OnInitializeData uses them without a null
    /// check.
    /// </summary>
    [Authored] TriggerDetector _farRangeDetector;
    [Authored] TriggerDetector _midRangeDetector;
    [Authored] TriggerDetector _closeRangeDetector;

    public TriggerDetector FarRangeDetector => _farRangeDetector;
    public TriggerDetector MidRangeDetector => _midRangeDetector;
    public TriggerDetector CloseRangeDetector => _closeRangeDetector;
    /// <summary>
    /// A piece is listed once for each of its colliders inside, so the same actor can occur more
    /// than once.
    /// </summary>
    public List<IActor> FarRangeElements { get; } = [];
    public List<IActor> MidRangeElements { get; } = [];
    public List<IActor> CloseRangeElements { get; } = [];

    // The detectors are active only while a state listens to them.
    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        _farRangeDetector.sceneObject.SetActive(false);
        _midRangeDetector.sceneObject.SetActive(false);
        _closeRangeDetector.sceneObject.SetActive(false);
    }
}

/// <summary>The streamer's ranges that a level piece is in. Each is mirrored as a tag on its actor.</summary>
public class TarvosSimpleLevelStreamableDataSet : DataSet
{
    [Authored] GenericKey _insideFarRangeTag;
    [Authored] GenericKey _insideMidRangeTag;
    [Authored] GenericKey _insideCloseRangeTag;
    bool _isInsideFarRange, _isInsideMidRange, _isInsideCloseRange;

    public event Action<IActor, bool, bool>? onIsInsideFarRangeChanged;
    public event Action<IActor, bool, bool>? onIsInsideMidRangeChanged;
    public event Action<IActor, bool, bool>? onIsInsideCloseRangeChanged;
    public event Action<IActor>? onAnyChanged;

    public bool IsInsideFarRange
    {
        get => _isInsideFarRange;
        set => Set(ref _isInsideFarRange, value, _insideFarRangeTag, onIsInsideFarRangeChanged);
    }

    public bool IsInsideMidRange
    {
        get => _isInsideMidRange;
        set => Set(ref _isInsideMidRange, value, _insideMidRangeTag, onIsInsideMidRangeChanged);
    }

    public bool IsInsideCloseRange
    {
        get => _isInsideCloseRange;
        set => Set(ref _isInsideCloseRange, value, _insideCloseRangeTag, onIsInsideCloseRangeChanged);
    }

    void Set(ref bool flag, bool value, GenericKey tag, Action<IActor, bool, bool>? changed)
    {
        // A second collider of the same piece sets the same value again and ends here, without
        // events.
        if (flag == value) return;
        // Stored before the tag and events, so that a listener reading the property gets the new
        // value.
        flag = value;
        ModifyMainTag(tag.ID, value);
        // The flag differed from value, so !value is the old state: on entering, listeners get
        // false, then true.
        changed?.Invoke(Actor!, !value, value);
        onAnyChanged?.Invoke(Actor!);
    }
}

public class TarvosSimpleLevelStreamerManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<TarvosSimpleLevelStreamerDataSet> _data = new();

    public override void OnInstallManifestData(IActor? actor) => _data.InstallField(actor);
}

/// <summary>
/// A level piece's actor needs this data, because the runner state skips collider owners that lack
/// it.
/// </summary>
public class TarvosSimpleLevelStreamableManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<TarvosSimpleLevelStreamableDataSet> _data = new();

    public override void OnInstallManifestData(IActor? actor) => _data.InstallField(actor);
}
