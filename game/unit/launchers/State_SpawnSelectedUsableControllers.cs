namespace Blastrix;

/// <summary>Gives the unit a launcher for each selectable bomb, and removes the others.</summary>
public class State_SpawnSelectedUsableControllers : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_BlastrixUsablesController> _slotsDataset = new();
    [Authored, Resolved] DSGetter<DS_Blastrix> _playerBombDataset = new();
    static readonly List<ItemKeyProvider> _toBeRemoved = [];

    public SignalingDictionary<ItemKeyProvider, IActor> Instances => _slotsDataset.Required.ControllerInstances;
    SignalingList<ItemKeyProvider, ItemKeyProvider> Bombs => _playerBombDataset.Required.SelectedBombKeys;

    protected override void OnEnter()
    {
        base.OnEnter();
        ClearSlots();
        ControlSlots();
        Bombs.onChange += OnBombsChanged;
        UntilExit(() => Bombs.onChange -= OnBombsChanged);
        _playerBombDataset.Required.onSelectedBombKeyChanged += OnSelectedBombChanged;
        UntilExit(() => _playerBombDataset.Required.onSelectedBombKeyChanged -= OnSelectedBombChanged);
    }

    protected override void OnExit()
    {
        base.OnExit();
        ClearSlots();
    }

    void ClearSlots()
    {
        foreach (var launcher in Instances.Values) TakeOff(launcher);
        Instances.Clear();
    }

    void ControlSlots()
    {
        for (var i = 0; i < Bombs.Count; i++)
            if (Bombs[i].IsAlive()) SpawnController(Bombs[i]);
            else Log.Info("slot " + i + " is empty ");
    }

    void SpawnController(ItemKeyProvider bomb)
    {
        if (Instances.ContainsKey(bomb)) return;
        var usable = bomb.GetDataSet<DS_BlastrixUsableItem>();
        var unit = Actor.FinalUser;
        var launcher = Objects.Clone(usable.ControllerModule!, usable.SpawnControllerModuleIntoMovementTransform ? unit.MovementTransform
            : unit.transform).GetComponent<IActor>()!;
        launcher.transform.LocalPosition = Vector3.Zero;
        launcher.InitializeIfNot();
        launcher.GetDataSet<UsableActorDataSet>().User = Actor;
        launcher.GetDataSet<IVar<ItemKeyProvider>>().Value = bomb;
        launcher.BeginIfNot();
        Instances[bomb] = launcher;
    }

    void OnSelectedBombChanged(IDataSetContext? unit, ItemKeyProvider? old, ItemKeyProvider? selected)
    {
        if (selected is not null) SpawnController(selected);
        if (old is not null && !Bombs.Contains(old)) Drop(old);
    }

    void OnBombsChanged(SignalingList<ItemKeyProvider, ItemKeyProvider> bombs)
    {
        _toBeRemoved.Clear();
        foreach (var bomb in Instances.Keys)
            if (!bombs.Contains(bomb)) _toBeRemoved.Add(bomb);
        foreach (var bomb in _toBeRemoved) Drop(bomb);
        ControlSlots();
    }

    void Drop(ItemKeyProvider bomb)
    {
        if (!Instances.TryGetValue(bomb, out var launcher)) return;
        TakeOff(launcher);
        Instances.Remove(bomb);
    }

    static void TakeOff(IActor launcher)
    {
        if (!launcher.IsAlive()) return;
        launcher.StopIfNot();
        Objects.Destroy(launcher.sceneObject);
    }
}

/// <summary>The unit's launchers by bomb.</summary>
public class DS_BlastrixUsablesController : DataSet
{
    public SignalingDictionary<ItemKeyProvider, IActor> ControllerInstances { get; } = new();
}
