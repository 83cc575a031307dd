namespace Blastrix;

/// <summary>A finger went down on the play area or left it, and so many are down now. The finger is unknown where its release was lost.</summary>
public delegate void InputProviderOnPointerEvent(PointerEvent? pointer, int activeInputCount);

/// <summary>The fingers that play the run; what presses buttons is not among them.</summary>
public interface IInGameInputProvider
{
    /// <summary>The first finger went down, or the last one up.</summary>
    event Action<bool> OnInputChanged;
    event InputProviderOnPointerEvent OnPointerDown;
    event InputProviderOnPointerEvent OnPointerUp;

    int ActiveInputCount { get; }
    bool HasInput { get; }
    /// <summary>Whether the last touch was taken away, as by a panel or the loss of the focus: the player has not let go.</summary>
    bool WasCutShort => false;
    /// <summary>While anyone stands here, no further finger counts; those that are down go on.</summary>
    List<INorvaneObject> InputBlockers { get; set; }

    /// <summary>Forgets all fingers; they count again once they go down anew.</summary>
    void ResetInput();
}
