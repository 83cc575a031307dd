namespace Blastrix;

/// <summary>
/// The saved data of a chamber: the health of its props, and, through the environment's list, whether its attack has been completed.
/// </summary>
public class DS_InterLayerPersistent : DS_CloudSaveFileContent
{
    /// <summary>By prop ID. 1 is undamaged, 0 or less is broken.</summary>
    public Dictionary<int, float> PropHealths = [];
    /// <summary>The completion in older saves.</summary>
    [Authored] bool _attackCompleted;
    IActor _actor = null!;
    DS_EnvironmentGlobalPersistent? _environmentGlobalPersistent;

    public event Action<IActor>? onAttackCompleted;

    public string AttackID => DS_EnvironmentGlobalPersistent.GetActorUniqueID(_actor);
    public bool AttackCompleted => _environmentGlobalPersistent?.IsAttackLayerCompleted(_actor) ?? false;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        _actor = (IActor)context!;
        _environmentGlobalPersistent = GlobalDataSets.TryGetDataSet<DS_EnvironmentGlobalPersistent>();
        if (_attackCompleted) SetAttackCompleted();
        _environmentGlobalPersistent?.OnAttackLayerCompleted += OnAttackLayerCompleted;
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        _environmentGlobalPersistent?.OnAttackLayerCompleted -= OnAttackLayerCompleted;
    }

    // A chamber without props is not persistent, so it has no entry in the file.
    public override void PrepareFileContent()
    {
        if (IsPersistent) base.PrepareFileContent();
    }

    public override void OnSaveFileUpdated()
    {
        if (IsPersistent) base.OnSaveFileUpdated();
    }

    public void SetAttackCompleted() => _environmentGlobalPersistent?.AddCompletedAttackLayer(_actor);

    void OnAttackLayerCompleted(string id)
    {
        if (id == AttackID) onAttackCompleted.InvokeSafe(_actor);
    }
}

/// <summary>Chambers sync nothing themselves: their completion is in <see cref="DS_EnvironmentGlobalPersistent"/>.</summary>
[Toolkit]
public class DS_InterLayerGlobalPersistent : DS_CloudDatabaseSynced<DS_InterLayerGlobalPersistent>
{
    public override string TableName => "Environment";
}

[Toolkit]
public class MNF_InterLayerGlobal : MBDataSetManifest
{
    public override void OnInstallManifestData(IActor? actor) { }
}
