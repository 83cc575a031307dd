namespace Norvane;

/// <summary>Whether a panel is closed, open, or in transition.</summary>
public enum ToggleableStatus { Closed = 0, Closing = 1, Opened = 2, Opening = 3 }

/// <summary>How a panel opens or closes: immediately, with an animation, or in a way that the subclass defines.</summary>
public enum ToggleableProcessMode { Immediate = 0, Animation = 1, Custom = 2 }

/// <summary>
/// The public interface of anything that opens and closes: a window, a popup, a part of the HUD. Its events are raised synchronously,
/// inside the request or tick that causes them.
/// </summary>
public interface DS_IToggleable : IDataSet
{
    ToggleableStatus Status { get; }
    ToggleableProcessMode OpeningMode { get; set; }
    ToggleableProcessMode ClosingMode { get; set; }
    CanvasGroup? CanvasGroup { get; set; }
    Canvas? Canvas { get; set; }
    /// <summary>The object that is active whenever the panel is not closed.</summary>
    SceneObject? ToggledObject { get; set; }

    event Action<DS_IToggleable> onBeginOpening;
    event Action<DS_IToggleable> onOpened;
    event Action<DS_IToggleable> onBeginClosing;
    event Action<DS_IToggleable> onClosed;
    /// <summary>Raised after each of the four opening and closing events.</summary>
    event Action<DS_IToggleable> onStatusChanged;

    /// <summary>If true, stopping the actor completes a transition in progress.</summary>
    bool ExecuteFinishedViewsOnActorStop { get; }
    /// <summary>If true, stopping the actor closes the panel, whatever its status.</summary>
    bool ExecuteClosedViewOnActorStop { get; }

    bool IsAnimated { get; }
    bool IsAnimatedOpening { get; }
    bool IsAnimatedClosing { get; }
    bool IsImmediateOpening { get; }
    bool IsImmediateClosing { get; }
    bool IsOpeningOrOpened { get; }
    bool IsClosingOrClosed { get; }
    bool IsVisible { get; }
    bool IsOpened { get; }
    bool IsOpening { get; }
    bool IsClosing { get; }
    bool IsClosed { get; }
    /// <summary>Keeps the panel out of its group's history, so that going back never returns to it.</summary>
    bool DoNotIncludeInPreviousOpenedList { get; set; }

    /// <summary>Makes the panel look like its current status, without raising events.</summary>
    void ExecuteInitialView();
    void ExecuteToggleableStopView();
    void OpenIfNot(EventArgs senderArgs);
    void CloseIfNot(EventArgs senderArgs);
}
