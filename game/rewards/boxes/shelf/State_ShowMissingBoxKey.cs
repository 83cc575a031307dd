namespace Blastrix;

/// <summary>Answers a press on a locked box by showing the key that the player lacks.</summary>
public class State_ShowMissingBoxKey : MonoStateComponent
{
    [Authored] EventField<ItemKeyProvider> _keyRequested = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_keyRequested, OnKeyRequested);
    }

    static void OnKeyRequested(EventArgs args, ItemKeyProvider key) =>
        GlobalServices.GetService<IBlastrixOverlayUIItemAnimation>().PlayItemRequiredAnimation(key, null);
}
