namespace Blastrix;

/// <summary>Shows the pocket money that is included in a reward. Hidden if there is none.</summary>
public class PocketMoneyGift : Component
{
    const int CentsPerDollar = 100;

    [Authored] Label _text;
    [Authored] LocalStore _store;
    [Authored] string _format = "+{0}";

    public void Show(int cents)
    {
        sceneObject.SetActive(cents > 0);
        _text.Text = string.Format(_format, _store.WritePrice((decimal)cents / CentsPerDollar));
    }
}
