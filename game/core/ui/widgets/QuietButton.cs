namespace Blastrix;

/// <summary>
/// The look of a button at the base. At rest, its picture has one tone. It takes its colors while something that already belongs to the
/// player can be collected there.
/// </summary>
public class QuietButton : Component
{
    const float LockedAlpha = 0.38f;

    [Authored] Sprite _restingPicture, _readyPicture;
    [Authored] Image _picture;
    /// <summary>The feature activates this mark while there is something to collect.</summary>
    [Authored] SceneObject _ready;
    /// <summary>Null for a tab, which has no disc.</summary>
    [Authored] Image? _disc;
    [Authored] Sprite? _restingDisc, _pointedDisc, _readyDisc;
    /// <summary>Only shown on the button that became ready first.</summary>
    [Authored] SceneObject? _glow;
    /// <summary>While the padlock is active, the other parts are fainter.</summary>
    [Authored] SceneObject? _padlock;
    [Authored] CanvasGroup[] _faded = [];
    Control _button = null!;
    /// <summary>The buttons that are ready, in the order in which they became so.</summary>
    static readonly List<QuietButton> _waiting = [];

    static QuietButton() => Statics.OnReset(_waiting.Clear);

    protected override void WhenCreated() => _button = GetComponent<Control>()!;
    protected override void WhenEnabled() => Show(); // already in the first frame, which may only be seen through a panel
    protected override void WhenDisabled() => _waiting.Remove(this);
    // Late tick: the features have decided by then what is ready.
    protected override void WhenLateTicked() => Show();

    void Show()
    {
        var isReady = _ready.ActiveSelf;
        _picture.Sprite = isReady ? _readyPicture : _restingPicture;
        foreach (var part in _faded) part.Alpha = _padlock is { ActiveSelf: true } ? LockedAlpha : 1;
        if (_disc is null) return;
        _disc.Sprite = isReady ? _readyDisc : _button.IsHovered ? _pointedDisc : _restingDisc;
        if (!isReady || IsHidden) _waiting.Remove(this);
        else if (!_waiting.Contains(this)) _waiting.Add(this);
        _glow?.SetActive(_waiting.Count > 0 && _waiting[0] == this);
    }

    /// <summary>Whether its column has no place for it.</summary>
    bool IsHidden => GetComponentInParent<CanvasGroup>() is { Alpha: 0 };
}
