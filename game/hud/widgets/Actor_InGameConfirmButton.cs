/*
 * Shows one message with a button during a run and reports the click through a callback. Show
 * stores the callback, fills in the panel and asks ToggleableRequestProvider to open it; opening
 * attaches the button's handler, while closing or stopping detaches it and drops the callback. The
 * actor offers itself as IInGameConfirmButton on its own object and, from OnBegin to OnStop,
 * globally. A follower keeps the panel over a world object when Show gets one.
 */
namespace Blastrix;

/// <summary>
/// A message with one button, for anything that the player has to confirm during a run. Each call replaces the previous message.
/// </summary>
public interface IInGameConfirmButton
{
    /// <summary>Raised at most once for each <c>Show</c>.</summary>
    event Action? OnClicked;

    void Show(string text, Action? onButtonClicked, Sprite? icon, string buttonText, bool hideOnClick);
    /// <summary>Shows the message over an object in the world, with an offset in world units.</summary>
    void Show(string text, Action? onButtonClicked, Transform? worldFollowedTransform, float yFollowOffset, Sprite? icon, string buttonText,
        bool hideOnClick);
    void Hide();
}

public class Actor_InGameConfirmButton : QAToggleableActor, IInGameConfirmButton
{
    [Authored] Button _button;
    [Authored] Label _text;
    [Authored] Label _buttonText;
    [Authored] float _textPadding = 20;
    [Authored] Image _iconImage;
    [Authored] SceneObject _iconContainer;
    [Authored] float _hasIconTextMargin = 10;
    IWorldTransformFollowingButton? _worldTransformFollowingButton;
    RectTransform _containerRectTransform = null!;
    bool _hideOnClick;

    public event Action? OnClicked;

    IWorldTransformFollowingButton Follower => _worldTransformFollowingButton ??= this.GetDataSet<IWorldTransformFollowingButton>();

    protected override void OnInitialize()
    {
        base.OnInitialize();
        this.SetDataSet<IInGameConfirmButton>(this);
        _containerRectTransform = (RectTransform)_toggleableData.ToggledObject!.transform;
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        GlobalDataSets.SetDataSet<IInGameConfirmButton>(this);
    }

    protected override void OnOpening()
    {
        // Removing the handler first leaves a single subscription even if the panel opens again
        // without having closed.
        _button.Clicked -= OnButtonClicked;
        _button.Clicked += OnButtonClicked;
    }

    protected override void OnClosing() => StopListening();
    /// <summary>
    /// Following ends only once the panel has closed, so the message keeps to its object during the
    /// closing phase.
    /// </summary>
    protected override void OnClosed() => Follower.Deactivate();

    protected override void OnStop()
    {
        StopListening();
        // Another instance may have registered itself since OnBegin, and the check leaves that
        // registration alone.
        if (ReferenceEquals(GlobalDataSets.TryGetDataSet<IInGameConfirmButton>(), this))
            GlobalDataSets.SetDataSet<IInGameConfirmButton>(null);
        base.OnStop();
    }

    public void Show(string text, Action? onButtonClicked, Sprite? icon, string buttonText, bool hideOnClick) =>
        Show(text, onButtonClicked, null, 0, icon, buttonText, hideOnClick);

    public void Show(string text, Action? onButtonClicked, Transform? worldFollowedTransform, float yFollowOffset, Sprite? icon,
        string buttonText, bool hideOnClick)
    {
        (_text.Text, _buttonText.Text, OnClicked, _hideOnClick) = (text, buttonText, onButtonClicked, hideOnClick);
        _iconContainer.SetActive(icon is not null);
        _iconImage.Sprite = icon;
        _text.Margins = new() { Top = icon is null ? 0 : _hasIconTextMargin };
        // The width comes from the text assigned above, so this has to run after it: a preferred
        // width of 180 with a padding of 20 gives 200. The height stays as it is.
        _containerRectTransform.Size = _containerRectTransform.Size with { X = _text.PreferredWidth + _textPadding };
        ToggleableRequestProvider.OpenToggleable(ActorID);

        if (worldFollowedTransform is null)
        {
            Follower.Deactivate();
            _containerRectTransform.AnchoredPosition = Vector2.Zero;
            // The follower can sit on a different transform from the container, so both go back to
            // zero; otherwise an offset left from following could shift a centred message.
            if (Follower is Component { transform: RectTransform moved }) moved.AnchoredPosition = Vector2.Zero;
            return;
        }
        Follower.YOffset = yFollowOffset;
        Follower.Activate(worldFollowedTransform);
    }

    public void Hide() => ToggleableRequestProvider.CloseToggleable(ActorID);

    // Call the callback last, because it may show the next message.
    void OnButtonClicked()
    {
        // Hide can lead to StopListening, which clears OnClicked, so the callback is copied first.
        // Clearing it here also makes a second click on a panel that stays open call nothing.
        var callback = OnClicked;
        OnClicked = null;
        if (_hideOnClick) Hide();
        callback?.Invoke();
    }

    void StopListening()
    {
        OnClicked = null;
        _button.Clicked -= OnButtonClicked;
    }
}
