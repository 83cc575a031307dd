namespace Blastrix;

static class BoxPlayCommands
{
    /// <summary>Gives a timed box that opens in the given number of minutes.</summary>
    [PlayCommand("timed-box")]
    static void GiveTimed(ItemKeyProvider box, float minutes)
    {
        DS_ItemBoxGlobalPersistent.GlobalSingle.AddItemBoxOpenTime(box, Clock.LocalTime.AddMinutes(minutes));
        box.AddToDefaultInventory(1);
    }

    /// <summary>Gives boxes that are queued for discard.</summary>
    [PlayCommand("surplus-box")]
    static void GiveSurplus(ItemKeyProvider box, int count = 1)
    {
        DS_ItemBoxGlobalPersistent.GlobalSingle.AddItemBoxToDiscard(box, count);
        box.AddToDefaultInventory(count);
    }

    /// <summary>Waits for the chest panel and clicks until the box is empty.</summary>
    [PlayCommand("empty-box")]
    static IEnumerator EmptyBox()
    {
        static State_ChestObtainedPanel? Waiting() =>
            Objects.FindAll<State_ChestObtainedPanel>()
                .Find(panel => panel.IsRunning && panel.ChestOpenAvailableAnimator.IsActiveAndEnabled);

        while (Waiting() is null) yield return null;
        while (Waiting() is { } panel)
        {
            panel.ContinueButtonClicked();
            yield return null;
        }
    }
}
