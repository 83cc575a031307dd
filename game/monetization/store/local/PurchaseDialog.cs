namespace Blastrix;

/// <summary>The player can buy or cancel. Tests use the other answers to simulate a real store.</summary>
public enum PurchaseAnswer { Buy, Cancel, Decline, Defer }

/// <summary>Asks the player to confirm a purchase with pocket money, on top of everything else. Calls back exactly once.</summary>
public class PurchaseDialog : Component
{
    [Authored] Image _icon;
    [Authored] Label _title;
    [Authored] Label _description;
    [Authored] Label _price;
    [Authored] Button _buyButton;
    [Authored] Button[] _cancelButtons = [];
    /// <summary>Explains how to get more pocket money. Shown instead of the buy button.</summary>
    [Authored] SceneObject _tooPoorHint;
    Action<PurchaseAnswer>? _onAnswer;

    public static PurchaseDialog Show(SceneObject blueprint, StoreListing listing, string priceText, bool canPay,
        Action<PurchaseAnswer> onAnswer)
    {
        var dialog = Objects.Clone(blueprint).GetComponent<PurchaseDialog>()!;
        Scenes.Keep(dialog.sceneObject);
        dialog._onAnswer = onAnswer;
        dialog._icon.Sprite = listing.Icon;
        dialog._title.Text = listing.Title;
        dialog._description.Text = listing.Description;
        dialog._price.Text = priceText;
        dialog._buyButton.sceneObject.SetActive(canPay);
        dialog._tooPoorHint.SetActive(!canPay);
        return dialog;
    }

    protected override void WhenCreated()
    {
        _buyButton.Clicked += () => Answer(PurchaseAnswer.Buy);
        foreach (var button in _cancelButtons) button.Clicked += () => Answer(PurchaseAnswer.Cancel);
    }

    protected override void WhenQuitting() => Answer(PurchaseAnswer.Cancel);

    public void Answer(PurchaseAnswer answer)
    {
        if (_onAnswer is not { } onAnswer) return;
        _onAnswer = null;
        Objects.Destroy(sceneObject);
        onAnswer(answer);
    }
}
