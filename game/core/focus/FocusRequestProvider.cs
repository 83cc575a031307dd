namespace Blastrix;

/// <summary>Lets any code draw the player's attention to an object. Requests are ignored in a scene without a focus overlay.</summary>
public class FocusRequestProvider : NonPersistentSingleton<FocusRequestProvider>
{
    [Authored] EventField<FocusPanelRequestArgs> _focusWithDarken = new();
    [Authored] EventField<FocusPanelRequestArgs> _focusWithHand = new();
    [Authored] EventField _endFocus = new();
    Button? _focusedButton;

    /// <summary>The focused button, while it can be pressed.</summary>
    public static Button? FocusedButton
    {
        get => Instance?._focusedButton.OrNull();
        internal set => Instance?._focusedButton = value;
    }

    public static void RequestFocusWithDarken(FocusPanelRequestArgs args) => Instance?._focusWithDarken.Raise(null, args);
    public static void RequestFocusWithHand(FocusPanelRequestArgs args) => Instance?._focusWithHand.Raise(null, args);
    public static void EndFocus() => Instance?._endFocus.Raise(null);

    protected override void OnInitialize() { }
}

/// <param name="FocusSize">The size of the hole, in canvas units.</param>
/// <param name="HandOffset">Where the fingertip is, from the middle of the hole.</param>
/// <param name="OnFocusEnded">Called once, when this focus is replaced or ended.</param>
/// <param name="TextOnFocusedObjectOffset">Extra distance between the hole and the caption.</param>
public readonly record struct FocusPanelRequestArgs(
    Transform FocusTransform, Vector2 FocusSize, Vector2 HandOffset, Action? OnFocusEnded = null, bool IsWorldSpaceTransform = false,
    string? TextOnFocusedObject = null, float TextOnFocusedObjectOffset = 0)
{
    public FocusPanelRequestArgs(Transform focusTransform, Vector2 focusSize, Action? onFocusEnded = null,
        bool isWorldSpaceTransform = false, string? text = null, float textOffset = 0)
        : this(focusTransform, focusSize, Vector2.Zero, onFocusEnded, isWorldSpaceTransform, text, textOffset) { }

    /// <summary>For a target that is not a button: the button that does the same as a click on it. The hand shows its key.</summary>
    public Button? EquivalentButton { get; init; }
    /// <summary>If true, the caption is placed beside the hand, for a button below what it explains.</summary>
    public bool IsTextBesideHand { get; init; }
    /// <summary>If true, Enter doesn't press the button, because it has just closed texts.</summary>
    public bool FollowsText { get; init; }
    /// <summary>If set, the caption is placed in the middle of this object, for a target among things to read.</summary>
    public RectTransform? CaptionPlace { get; init; }
}
