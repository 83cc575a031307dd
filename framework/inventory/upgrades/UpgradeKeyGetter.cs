namespace Norvane;

/// <summary>
/// Refers to an upgrade by the variable that contains its item, because each owner has its own item for the same attribute. Getters for the
/// same variable are equal.
/// </summary>
public abstract class UpgradeKeyGetter
{
    /// <summary>The variable's name.</summary>
    public abstract string? TypeCode { get; }
    /// <summary>Finds the owner's variable and returns its item.</summary>
    public abstract ItemKeyProvider? GetDataSet(IDataSetContext? context);
    /// <summary>The item in the last variable found.</summary>
    public abstract ItemKeyProvider? Data { get; set; }
    /// <summary>Changes the variable's name, if the name is valid.</summary>
    public abstract bool TryConvertToTypeCode(string? typeCode);

    /// <summary>Returns whether two getters of different types refer to the same upgrade.</summary>
    protected bool MeansTheSame(UpgradeKeyGetter other) => ReferenceEquals(other.Data, Data) || other.TypeCode == TypeCode;
}

public class UpgradeKeyGetter_RefVar : UpgradeKeyGetter, IDataSetVarGetter
{
    [Authored] string _overridenKey = "";
    [Authored("key")] GenericKey? _dictionaryKey;
    IVar<ItemKeyProvider>? _data;
    IVar? _boxedVariable;

    public GenericKey? DictionaryKey => _dictionaryKey;
    public IVar? BoxedVariable => _boxedVariable;
    public override string? TypeCode => _overridenKey != "" ? _overridenKey : _dictionaryKey?.ID;

    public override ItemKeyProvider? Data
    {
        get => _data?.Value;
        set => _data!.Value = value!;
    }

    public override ItemKeyProvider? GetDataSet(IDataSetContext? context)
    {
        _boxedVariable = _data = Find(context);
        return _data.Value;
    }

    public void GetBoxed(IDataSetContext? context) => _boxedVariable = Find(context);

    public override bool TryConvertToTypeCode(string? typeCode)
    {
        if (string.IsNullOrEmpty(typeCode)) return false;
        _overridenKey = typeCode;
        return true;
    }

    public override bool Equals(object? obj) => obj switch
    {
        UpgradeKeyGetter_RefVar other => other.TypeCode == TypeCode,
        UpgradeKeyGetter other => MeansTheSame(other),
        _ => false,
    };

    public override int GetHashCode() => TypeCode?.GetHashCode(StringComparison.Ordinal) ?? 0;

    IVar<ItemKeyProvider> Find(IDataSetContext? context) =>
        context is null ? GlobalDataSets.GetDataSet<IVar<ItemKeyProvider>>(TypeCode!)
            : context.GetDataSet<IVar<ItemKeyProvider>>(TypeCode!);
}
