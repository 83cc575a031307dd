namespace Blastrix;

/// <summary>Shows on a bomb's card how many of them a purchase gives, if it is more than one.</summary>
public class State_BombsPerPurchase : ItemKeyOwnerBaseState
{
    [Authored] SceneObject _badge;
    [Authored] Label _text;

    protected override void Evaluate(ItemKeyProvider? bomb)
    {
        if (bomb is null) return;
        var given = bomb.GetDataSet<BuyAbleItemDataset>().GivenCountOf(0);
        _badge.SetActive(given > 1);
        _text.Text = $"+{given}";
    }
}
