namespace Norvane;

/// <summary>
/// Names an upgrade by the variable that holds its item, as each owner has an item of his own for the same number. Getters of
/// one variable are equal.
/// </summary>
public abstract class UpgradeKeyGetter
{
    /// <summary>The variable's name.</summary>
    public abstract string? TypeCode { get; }
    /// <summary>Finds the owner's variable and answers the item in it.</summary>
    public abstract ItemKeyProvider? GetDataSet(IDataSetContext? context);
    /// <summary>The item of the variable found last.</summary>
    public abstract ItemKeyProvider? Data { get; set; }
    /// <summary>Names another variable from now on, if there can be one of that name.</summary>
    public abstract bool TryConvertToTypeCode(string? typeCode);

    /// <summary>Whether two getters of different kinds mean the same.</summary>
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
        context is null ? GlobalDataSets.GetDataSet<IVar<ItemKeyProvider>>(TypeCode!) : context.GetDataSet<IVar<ItemKeyProvider>>(TypeCode!);
}
