namespace Norvane;

/// <summary>Where a panel is between hidden and shown.</summary>
public enum ToggleableStatus { Closed = 0, Closing = 1, Opened = 2, Opening = 3 }

/// <summary>How a panel gets from one rest to the other: inside the request, by an animation, or in a way of its own kind.</summary>
public enum ToggleableProcessMode { Immediate = 0, Animation = 1, Custom = 2 }

/// <summary>
/// Anything that opens and closes, as everybody outside it sees it: a window, a popup, a part of the HUD. Its callbacks come
/// inside the request or tick that causes them.
/// </summary>
public interface DS_IToggleable : IDataSet
{
    ToggleableStatus Status { get; }
    ToggleableProcessMode OpeningMode { get; set; }
    ToggleableProcessMode ClosingMode { get; set; }
    CanvasGroup? CanvasGroup { get; set; }
    Canvas? Canvas { get; set; }
    /// <summary>Active exactly while the panel is not closed.</summary>
    SceneObject? ToggledObject { get; set; }

    event Action<DS_IToggleable> onBeginOpening;
    event Action<DS_IToggleable> onOpened;
    event Action<DS_IToggleable> onBeginClosing;
    event Action<DS_IToggleable> onClosed;
    /// <summary>After each of the four others.</summary>
    event Action<DS_IToggleable> onStatusChanged;

    /// <summary>Whether the end of the actor's run also ends a transition.</summary>
    bool ExecuteFinishedViewsOnActorStop { get; }
    /// <summary>Whether it closes the panel, whatever its status.</summary>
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
    /// <summary>A panel that going back never returns to.</summary>
    bool DoNotIncludeInPreviousOpenedList { get; set; }

    /// <summary>Shows the panel as its status says, without telling anyone.</summary>
    void ExecuteInitialView();
    void ExecuteToggleableStopView();
    void OpenIfNot(EventArgs senderArgs);
    void CloseIfNot(EventArgs senderArgs);
}
