namespace Blastrix;

/// <summary>For the currency of default bombs: shows the number of bombs that it is worth.</summary>
[ListedAfter(typeof(State_ObtainedItem))] // which shows the number of coins
public class State_ObtainedItemDefaultBomb : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<DS_ObtainedItemDisplay> _obtainedItem = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var display = _obtainedItem.Required;
        var provider = BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBombProvider!.GetDataSet<DS_DefaultBombProvider>();
        display.GivenItemCountTexts.Write(display.RewardCountPrefix + provider.GetDefaultBombCurrencyConversion(display.GivenItemCount));
    }
}

/// <summary>Shows the model of an obtained skin, or of the skin that the obtained item refers to.</summary>
public class State_ObtainedItemShellModel : ItemKeyOwnerBaseState
{
    [Authored] RectTransform _spawnTransform;
    SceneObject? _instance;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (SkinOf(_itemKeyDataset.Value)?.UIModel is not { } model) return;
        _instance = Objects.Clone(model, _spawnTransform);
        _instance.transform.ResetLocalValues();
        ((RectTransform)_instance.transform).Fill();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_instance.IsAlive()) _instance.Destroy();
        _instance = null;
    }

    static DS_BlastrixSkinItem? SkinOf(ItemKeyProvider item) =>
        item.TryGetDataSet<DS_BlastrixSkinItem>(out var skin)
        || item.TryGetDataSet<IVar<ItemKeyProvider>>(out var named) && named.Value.IsAlive() && named.Value.TryGetDataSet(out skin)
            ? skin : null;
}

/// <summary>Shows the type of the actor's reward.</summary>
public class ACM_ObtainedItemTypeText : ActorBehaviour
{
    [Authored] Label _text;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _text.Text = Actor.GetVariable<ItemKeyProvider>().Value.GetDataSet<DS_BrixObtainedItem>().ObtainedItemType.ToString();
    }
}
