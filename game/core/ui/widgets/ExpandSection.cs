namespace Blastrix;

/// <summary>Expands and collapses a section: resizes its rectangle and shows, fades and scales its parts, all in real time.</summary>
public class ExpandSection : Component
{
    [Authored] Button? _expandButton;
    [Authored] List<SceneObject?> _expanded = [];
    [Authored] List<SceneObject?> _collapsed = [];
    [Authored] bool _horizontalExpand;
    [Authored] float _horizontalCollapsedSize;
    [Authored] float _horizontalExpandSize;
    [Authored] bool _verticalExpand;
    [Authored] float _verticalCollapsedSize;
    [Authored] float _verticalExpandSize;
    [Authored] float _duration = 0.25f;
    [Authored] Ease _expandEase = Ease.OutBack;
    [Authored] Ease _collapseEase = Ease.InBack;
    [Authored] bool _startExpanded;
    [Authored] float _fadeDuration = 0.2f;
    [Authored] float _fadeDelay;
    [Authored] List<CanvasGroup?> _expandedFadeGroups = [];
    [Authored] List<CanvasGroup?> _collapsedFadeGroups = [];
    [Authored] float _scaleDuration = 0.2f;
    [Authored] float _scaleDelay;
    [Authored] List<Transform?> _expandedScaleTargets = [];
    [Authored] List<Transform?> _collapsedScaleTargets = [];
    readonly List<Tween> _tweens = [];
    bool _isExpanded, _hasState;

    public bool IsExpanded { get => _isExpanded; set => SetState(value, instant: false); }
    public float Duration { get => _duration; set => _duration = value; }

    protected override void WhenCreated() => _expandButton?.Clicked += Toggle;

    protected override void WhenStarted()
    {
        // A panel may expand a section in the frame in which it opens, before the section has started.
        if (!_hasState) SetState(_startExpanded, instant: true);
    }

    protected override void WhenDestroyed()
    {
        _expandButton?.Clicked -= Toggle;
        KillTweens();
    }

    public void Expand() => IsExpanded = true;
    public void Collapse() => IsExpanded = false;
    public void Toggle() => IsExpanded = !IsExpanded;
    public void ExpandInstant() => SetState(true, instant: true);
    public void CollapseInstant() => SetState(false, instant: true);

    void SetState(bool expand, bool instant)
    {
        (_isExpanded, _hasState) = (expand, true);
        KillTweens();
        foreach (var part in _expanded) part.OrNull()?.SetActive(expand);
        foreach (var part in _collapsed) part.OrNull()?.SetActive(!expand);
        Resize(instant);
        foreach (var group in _expandedFadeGroups) Fade(group, expand ? 1 : 0, instant);
        foreach (var group in _collapsedFadeGroups) Fade(group, expand ? 0 : 1, instant);
        foreach (var target in _expandedScaleTargets) Scale(target, expand ? 1 : 0, instant);
        foreach (var target in _collapsedScaleTargets) Scale(target, expand ? 0 : 1, instant);
    }

    void KillTweens()
    {
        foreach (var tween in _tweens) tween.Kill();
        _tweens.Clear();
    }

    void Resize(bool instant)
    {
        var rect = (RectTransform)transform;
        var size = rect.SizeDelta;
        if (_horizontalExpand) size.X = _isExpanded ? _horizontalExpandSize : _horizontalCollapsedSize;
        if (_verticalExpand) size.Y = _isExpanded ? _verticalExpandSize : _verticalCollapsedSize;
        if (instant || _duration <= 0) rect.SizeDelta = size;
        else _tweens.Add(rect.ResizeTo(size, _duration).Eased(_isExpanded ? _expandEase : _collapseEase).InRealTime());
    }

    void Fade(CanvasGroup? group, float alpha, bool instant)
    {
        if (!group.IsAlive()) return;
        Tweens.Kill(group);
        if (instant || _fadeDuration <= 0) group.Alpha = alpha;
        else _tweens.Add(group.FadeTo(alpha, _fadeDuration).Delayed(_fadeDelay).InRealTime());
    }

    void Scale(Transform? target, float scale, bool instant)
    {
        if (!target.IsAlive()) return;
        Tweens.Kill(target);
        if (instant || _scaleDuration <= 0) target.LocalScale = new(scale);
        else _tweens.Add(target.ScaleTo(scale, _scaleDuration).Delayed(_scaleDelay).InRealTime());
    }
}
