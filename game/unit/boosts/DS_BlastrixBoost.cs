namespace Blastrix;

/// <summary>One granted boost. Who has granted it keeps it, to take it back.</summary>
public class BoostInstanceData
{
    /// <summary>What it is a boost of.</summary>
    public GenericKey BoostKey = null!;
}

/// <summary>One kind of boost; it is on as long as anybody grants it.</summary>
public class BoostTypeData
{
    public GenericKey BoostKey = null!;

    public event Action<bool>? OnBoostActiveStateChanged;

    public List<BoostInstanceData> ActiveBoosts { get; } = [];

    public bool AddActiveBoost(BoostInstanceData instance)
    {
        if (ActiveBoosts.Contains(instance)) return false;
        ActiveBoosts.Add(instance);
        if (ActiveBoosts.Count == 1) OnBoostActiveStateChanged?.Invoke(true);
        return true;
    }

    public bool RemoveActiveBoost(BoostInstanceData instance)
    {
        if (!ActiveBoosts.Remove(instance)) return false;
        if (ActiveBoosts.Count == 0) OnBoostActiveStateChanged?.Invoke(false);
        return true;
    }
}

/// <summary>The boosts that somebody can have.</summary>
public interface IBoostContainer : IBindableData
{
    List<BoostTypeData> Boosts { get; }
    /// <summary>None if there is no such boost.</summary>
    BoostTypeData? GetBoostTypeDataByKey(GenericKey key);
}

/// <summary>The boosts of a unit.</summary>
public class DS_BlastrixBoost : DataSet, IBoostContainer
{
    [Authored] List<BoostTypeData> _boosts = [];

    public List<BoostTypeData> Boosts => _boosts;
    public BoostTypeData? GetBoostTypeDataByKey(GenericKey key) => _boosts.Find(boost => boost.BoostKey.ID == key.ID);

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IBoostContainer>(context);
    }
}

public class MNF_BlastrixBoost : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_BlastrixBoost> _blastrixBoostDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _blastrixBoostDataset.InstallField(actor);
}
