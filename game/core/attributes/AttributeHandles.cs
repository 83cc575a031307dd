/*
 * Offers two ways to give an actor an attribute that is changed through requests. The combined
 * data set is attribute and handler at once and applies a request within the call. The split
 * version passes requests on as events, which AttributeModificationState applies to the separate
 * attribute. In both, AttributeFactors does the work: it calls back HandleEffect for the
 * modifiers, changes the value and remembers factors for removal. The manifest picks the version
 * an actor gets.
 */
namespace Blastrix;

/// <summary>An attribute and its modification handler in one data set.</summary>
public class DS_AttributeModificationHandleSuperClass : NumericAttributeDataSet, IAttributeModificationHandler
{
    /// <summary>Raised for each modifier actor, which may change the amount.</summary>
    public EventField<AttributeModificationArgs> HandleEvent = new();
    /// <summary>
    /// Remembers how much each applied factor changed, which RequestRemove and ResetToDefault need
    /// to undo it.
    /// </summary>
    readonly AttributeFactors _factors = new();

    public DS_AttributeModificationHandleSuperClass() { }
    public DS_AttributeModificationHandleSuperClass(float current, float max, float min) : base(current, max, min) { }

    public List<IActor> AttributeModifierActors { get; } = [];
    public List<IAttributeModificationModifier> AttributeModificationModifiers { get; } = [];
    public Action<AttributeModificationArgs>? onModificationEnded { get; set; }
    public Action<AttributeModificationArgs, AttributeChange>? onModificationAppliedOrRemoved { get; set; }
    public Action<AttributeModificationArgs, AttributeChange>? onModificationApplied { get; set; }
    public Action<AttributeModificationArgs, AttributeChange>? onModificationRemoved { get; set; }
    public Action? onResetApplied { get; set; }
    public AttributeModificationArgs? LastHandledArgs { get; set; }
    public bool IsResetting { get; set; }
    public IReadOnlyList<AttributeModificationArgs> Factors => _factors.All;

    /// <summary>
    /// Runs the modifiers, then raises HandleEvent, and leaves the value alone.
    /// AttributeFactors.Apply calls this itself, so calling it before RequestHandle with the same
    /// args would run the modifiers twice.
    /// </summary>
    public void HandleEffect(AttributeModificationArgs args) => AttributeFactors.Handle(this, HandleEvent, args);
    /// <summary>
    /// This object is passed twice: as the handler whose callbacks run and as the attribute to
    /// change. At 40, a request of -15 that no modifier or limit alters reports OldValue 40 and
    /// NewValue 25.
    /// </summary>
    public void RequestHandle(AttributeModificationArgs args) => _factors.Apply(this, this, args);
    public void RequestRemove(AttributeModificationArgs args) => _factors.TakeBack(this, this, args);
    /// <summary>
    /// Compares instances, so another args object with the same amount doesn't count. Permanent
    /// requests give false, as they are not kept as factors.
    /// </summary>
    public bool IsFactorApplied(AttributeModificationArgs args) => Factors.Contains(args);
    public void ResetToDefault() => _factors.Reset(this, this);

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        // Both calls bind this one object, so getters for the attribute and for the handler reach
        // the same instance.
        BindField<NumericAttributeDataSet>(context);
        BindField<IAttributeModificationHandler>(context);
    }
}

/// <summary>
/// The modification handler of a separate attribute. Requests only take effect while an <see cref="AttributeModificationState"/> runs.
/// </summary>
public class AttributeModificationHandleDataset : DataSet, IAttributeModificationHandler
{
    /// <summary>Raised for each modifier actor, which may change the amount.</summary>
    public EventField<AttributeModificationArgs> HandleEvent = new();
    /// <summary>
    /// Kept here and not in the state, so that Factors and IsFactorApplied can be read from the
    /// handler. The state fills and empties it.
    /// </summary>
    internal readonly AttributeFactors factors = new();

    public event Action<AttributeModificationArgs>? onModificationRequested;
    public event Action<AttributeModificationArgs>? onRemoveFactorRequested;
    public Action? onResetRequested;

    public List<IActor> AttributeModifierActors { get; } = [];
    public List<IAttributeModificationModifier> AttributeModificationModifiers { get; } = [];
    public Action<AttributeModificationArgs>? onModificationEnded { get; set; }
    public Action<AttributeModificationArgs, AttributeChange>? onModificationAppliedOrRemoved { get; set; }
    public Action<AttributeModificationArgs, AttributeChange>? onModificationApplied { get; set; }
    public Action<AttributeModificationArgs, AttributeChange>? onModificationRemoved { get; set; }
    public Action? onResetApplied { get; set; }
    public AttributeModificationArgs? LastHandledArgs { get; set; }
    public bool IsResetting { get; set; }
    public IReadOnlyList<AttributeModificationArgs> Factors => factors.All;

    public void HandleEffect(AttributeModificationArgs args) => AttributeFactors.Handle(this, HandleEvent, args);
    /// <summary>
    /// Without a subscriber the request is dropped, not queued: no modifier runs, and
    /// LastHandledArgs stays as it was.
    /// </summary>
    public void RequestHandle(AttributeModificationArgs args) => onModificationRequested?.Invoke(args);
    public void RequestRemove(AttributeModificationArgs args) => onRemoveFactorRequested?.Invoke(args);
    public bool IsFactorApplied(AttributeModificationArgs args) => Factors.Contains(args);
    public void ResetToDefault() => onResetRequested?.Invoke();

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IAttributeModificationHandler>(context);
    }
}

/// <summary>Applies a handler's requests to the attribute while it runs. On exit, all factors are removed.</summary>
[Toolkit]
public class AttributeModificationState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _attribute = new();
    [Authored, Resolved] DSGetter<AttributeModificationHandleDataset> _handle = new();
    NumericAttributeDataSet _modified = null!;
    AttributeModificationHandleDataset _handler = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _modified = _attribute.Required;
        _handler = _handle.Required;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        // Each running state subscribes for itself, so two of them on one handler would apply a
        // request twice.
        _handler.onModificationRequested += Apply;
        UntilExit(() => _handler.onModificationRequested -= Apply);
        _handler.onRemoveFactorRequested += TakeBack;
        UntilExit(() => _handler.onRemoveFactorRequested -= TakeBack);
        _handler.onResetRequested += Reset;
        UntilExit(() => _handler.onResetRequested -= Reset);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Takes factors back from the newest to the oldest, with the usual removal callbacks.
        // Permanent changes stay, and IsResetting is not set as it is in Reset.
        _handler.factors.TakeAllBack(_handler, _modified);
    }

    void Apply(AttributeModificationArgs args) => _handler.factors.Apply(_handler, _modified, args);
    void TakeBack(AttributeModificationArgs args) => _handler.factors.TakeBack(_handler, _modified, args);
    void Reset() => _handler.factors.Reset(_handler, _modified);
}

/// <summary>Gives an actor an attribute with its handler, as one data set or as two.</summary>
public class AttributeHandleManifest : MBDataSetManifest
{
    [Authored] bool _useSuperClass;
    [Authored] DSInstaller<AttributeModificationHandleDataset> _handleDataset = new();
    [Authored] DSInstaller<NumericAttributeDataSet> _attributeDataset = new();
    [Authored] DSInstaller<DS_AttributeModificationHandleSuperClass> _superClass = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        // The combined data set stands in for the other two. Installing them as well would give
        // the actor a second attribute and handler.
        if (_useSuperClass)
        {
            _superClass.InstallField(actor);
            return;
        }
        _attributeDataset.InstallField(actor);
        _handleDataset.InstallField(actor);
    }
}
