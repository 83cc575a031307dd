/*
 * Stores the state of one grid place and tells listeners when it changes. The three watched
 * properties write through Change, while the visuals and GridObject are plain data that raise
 * nothing. MNF_GridSlot installs such a data set for an actor.
 */
namespace Norvane;

/// <summary>A place on a grid, and the actor that occupies it.</summary>
public class DS_GridSlot : DataSet
{
    public Transform? CenteredTransform;
    public SceneObject? OccupierSettledVisual, AvailableVisual, DisabledVisual;
    bool _occupierSettled, _isEnabled;
    IActor? _occupiedActor;

    public event Action<bool, bool>? onOccupierSettledChanged;
    public event Action<IActor?, IActor?>? onOccupiedActorChanged;
    public event Action<bool, bool>? onIsEnabledChanged;

    public GridObject? GridObject { get; set; }
    public bool IsOccupied => _occupiedActor is not null;
    /// <summary>
    /// GridObject must be set first; reading this earlier throws.
    /// </summary>
    public Vector2Int GridPosition => GridObject!.GridPosition;
    public string OccupiedActorName => _occupiedActor?.sceneObject.name ?? "Empty";

    /// <summary>Whether the occupant has come to rest.</summary>
    public bool OccupierSettled { get => _occupierSettled; set => Change(ref _occupierSettled, value, onOccupierSettledChanged); }
    public IActor? OccupiedActor { get => _occupiedActor; set => Change(ref _occupiedActor, value, onOccupiedActorChanged); }
    public bool IsEnabled { get => _isEnabled; set => Change(ref _isEnabled, value, onIsEnabledChanged); }

    /// <summary>
    /// Stores the value before raising the event, so listeners that read the property see the new
    /// one. Setting true twice raises it once.
    /// </summary>
    static void Change<T>(ref T field, T value, Action<T, T>? changed)
    {
        var old = field;
        field = value;
        if (!EqualityComparer<T>.Default.Equals(old, value)) changed?.Invoke(old, value);
    }
}

public class MNF_GridSlot : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_GridSlot> _cubeDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _cubeDataset.InstallField(actor);
}
