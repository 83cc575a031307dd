/*
 * Puts a reward's model or icon under this component and opens a details panel for the same item.
 * Configure has to run before ShowPopUp, because it stores the item that the panel receives.
 * Subclasses supply the panel key and the visual.
 */
namespace Blastrix;

/// <summary>Base class for rewards that are displayed by more than an icon, and have a view with details.</summary>
public abstract class PassRewardModel : Component
{
    ItemKeyProvider _item = null!;

    protected abstract GenericKey DetailsPanel { get; }

    /// <summary>
    /// Overrides must call this base method, or the details panel would be given a null item.
    /// </summary>
    public virtual void Configure(ItemKeyProvider item) => _item = item;

    public void ShowPopUp() =>
        GlobalServices.GetService<IGameStateDependentPanelProvideService>()
            .PreparePanel(DetailsPanel, OnPanelPrepared, null, alsoOpen: true);

    /// <summary>
    /// Runs as the callback of PreparePanel, and hands over the item through the panel's own
    /// variable.
    /// </summary>
    void OnPanelPrepared(IActor panel) => panel.GetVariable<ItemKeyProvider>().Value = _item;
}

public class BattlePassBlastrixSkinSpawner : PassRewardModel
{
    const float Size = 0.8f;

    [Authored] GenericKey _blastrixDetailPanel;

    protected override GenericKey DetailsPanel => _blastrixDetailPanel;

    public override void Configure(ItemKeyProvider blastrixKey)
    {
        base.Configure(blastrixKey);
        var model = Objects.Clone(blastrixKey.GetDataSet<DS_BlastrixSkinItem>().UIModel!, transform);
        model.transform.ResetLocalValues();
        ((RectTransform)model.transform).Fill().LocalScale = new(Size);
    }
}

public class BattlePassRuneSpawner : PassRewardModel
{
    [Authored] GenericKey _runeDetailsPanel;
    readonly RuneIcon _icon = new();

    protected override GenericKey DetailsPanel => _runeDetailsPanel;

    protected override void WhenDestroyed() => _icon.Clear();

    public override void Configure(ItemKeyProvider runeKey)
    {
        base.Configure(runeKey);
        _icon.Show(runeKey, transform);
    }
}
