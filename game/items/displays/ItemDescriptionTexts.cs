namespace Blastrix;

/// <summary>Shows the description of its actor's item.</summary>
public class ACM_ItemDescriptionText : ActorBehaviour
{
    [Authored] DSVarGetter<ItemKeyProvider> _itemKey = new();
    [Authored] Label _descriptionText;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        if (_itemKey.Get(Actor)?.Value is { } item) _descriptionText.Text = item.GetDataSet<DS_BrixObtainedItem>().Description;
    }
}

/// <summary>Shows the description of an item that is set in content or by code. Needs no actor.</summary>
public class Mono_ItemDescriptionText : Component
{
    [Authored] List<Label> _texts = [];
    [Authored] bool _autoConfigure;
    [Authored] ItemKeyProvider? _itemKey;

    protected override void WhenEnabled()
    {
        if (_autoConfigure) Configure(_itemKey!);
    }

    public void Configure(ItemKeyProvider itemKey)
    {
        _itemKey = itemKey;
        foreach (var text in _texts) text.Text = itemKey.GetDataSet<DS_BrixObtainedItem>().Description;
    }
}
