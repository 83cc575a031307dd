namespace Blastrix;

/// <summary>Says how often several offers can still be taken today, since they share the daily limit of their placement.</summary>
public class State_UsesLeftToday : MonoStateComponent
{
    [Authored] RewardedPlacementType _placement;
    [Authored] Label _text;
    /// <summary>For none left, one, and so on.</summary>
    [Authored] string[] _texts = [];
    RewardedBoostData _boost = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _boost = GlobalServices.GetService<IBlastrixAdsService>().GetRewardedBoostData(_placement)!;
        RegisterUpdate(UpdateMode.Update, Show);
        Show();
    }

    void Show() => _text.Text = _texts.ElementAtOrDefault(Math.Min(_boost.UsesLeftToday, _texts.Length - 1)) ?? "";
}
