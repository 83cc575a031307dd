namespace Blastrix;

/// <summary>
/// Opens its panel on request and lists the bonuses that make up an attribute's value. It must run while the panel is closed.
/// </summary>
public class State_AttributeDetailPanel : MonoStateComponent
{
    [Authored] EventField<UpgradeKeyGetter> _showDetailsPanel = new();
    [Authored] RectTransform _spawnPoint;
    [Authored] RectTransform _iconSpawnPoint;
    [Authored] SceneObject _attributeModificationBlueprint;
    [Authored] SceneObject _finalValueContainer;
    [Authored] AttributeModificationDisplay _finalValueText;
    [Authored] Button _closeButton;
    readonly List<SceneObject> _attributeModifications = [];
    ItemKeyProvider? _attributeKey;
    SceneObject? _iconInstance;
    DS_BlastrixAttribute? _requestedAttribute;

    protected override void OnEnter() => RegisterToEventField(_showDetailsPanel, OnShowDetails);
    protected override void OnExit() => Clear();

    void OnShowDetails(EventArgs args, UpgradeKeyGetter attribute)
    {
        Clear();
        _attributeKey = attribute.GetDataSet(null)!;
        ShowRows(attribute, GlobalServices.GetService<IGlobalAttributeProvideService>().GetAttributeStatus(attribute));
        _requestedAttribute = _attributeKey.GetDataSet<DS_BlastrixAttribute>();
        _requestedAttribute.IconContainer.RequestAsset(this, OnIconLoaded).Forget();
        ToggleableRequestProvider.OpenToggleable(Actor.ActorID);
        _closeButton.Clicked += OnCloseButton;
    }

    void ShowRows(UpgradeKeyGetter attribute, BlastrixAttributeStatus status)
    {
        var shares = new OrderedDictionary<string, float>();
        var value = status.BaseValue;
        foreach (var modifier in status.Modifiers)
        {
            var next = modifier.Modify(value);
            shares[modifier.ModifierName] = shares.GetValueOrDefault(modifier.ModifierName) + next - value;
            value = next;
        }

        SpawnRow(attribute, "Upgrade", status.BaseValue);
        foreach (var (source, share) in shares) SpawnRow(attribute, source, share);
        _finalValueContainer.transform.SetAsLastSibling();
        _finalValueText.SetDisplay(attribute, Tidy(value));
    }

    void SpawnRow(UpgradeKeyGetter attribute, string source, float value)
    {
        var row = Objects.Clone(_attributeModificationBlueprint, _spawnPoint);
        row.transform.ResetLocalValues();
        row.GetComponent<AttributeModificationDisplay>()!.SetDisplay(attribute, source, Tidy(value));
        _attributeModifications.Add(row);
    }

    // Rounds away float errors, such as 0.100000024 for 1.1 minus 1.
    static float Tidy(float value) => MathF.Round(value, 3);

    void OnIconLoaded(SceneObject? blueprint)
    {
        if (blueprint is null) return;
        _iconInstance = Objects.Clone(blueprint, _iconSpawnPoint);
        var icon = (RectTransform)_iconInstance.transform;
        icon.Pivot = new(0.5f);
        icon.Fill();
    }

    void OnCloseButton()
    {
        _closeButton.Clicked -= OnCloseButton;
        ToggleableRequestProvider.OpenPreviousOfGivenToggleable(Actor.ActorID);
    }

    void Clear()
    {
        _closeButton.Clicked -= OnCloseButton;
        foreach (var row in _attributeModifications) row.Destroy();
        _attributeModifications.Clear();
        if (_iconInstance.IsAlive()) _iconInstance.Destroy();
        _requestedAttribute?.IconContainer.RequestRelease(this, OnIconLoaded);
        (_iconInstance, _requestedAttribute) = (null, null);
    }
}
