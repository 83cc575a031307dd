namespace Blastrix;

/// <summary>Counts up the metres of the long fall to its end, although the unit is held in place for most of it.</summary>
public class Actor_RazivodFallDepthIncrementDisplay : Actor
{

    [Authored] SceneObject _container;
    [Authored] QuickAnimComponent _quickAnim;
    [Authored] Label _text;
    /// <summary>In world units.</summary>
    [Authored] float _landingDepth;

    DS_StoryFlowGlobal _storyFlowGlobal = null!;
    Canvas _canvas = null!;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _storyFlowGlobal = DS_StoryFlowGlobal.GlobalSingle;
        _canvas = GetComponent<Canvas>()!;
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _storyFlowGlobal.OnFallingToRazivodCaveChanged += OnFallingChanged;
        Show(false);
        OnFallingChanged(_storyFlowGlobal.IsFallingToRazivodCave);
    }

    protected override void OnStop()
    {
        base.OnStop();
        _storyFlowGlobal.OnFallingToRazivodCaveChanged -= OnFallingChanged;
        StopAllRoutines();
        Show(false);
    }

    void OnFallingChanged(bool isFalling)
    {
        if (!isFalling) return;
        StopAllRoutines();
        Show(true);
        StartRoutine(CountMetres());
    }

    IEnumerator CountMetres()
    {
        WriteDepth();
        yield return Play("FadeIn");
        _quickAnim.Play("Loop");
        while (_storyFlowGlobal.IsFallingToRazivodCave)
        {
            WriteDepth();
            yield return null;
        }
        yield return Play("FadeOut");
        Show(false);
    }

    void WriteDepth()
    {
        var depth = float.Lerp(BRIXPlayerHelper_Blastrix.Depth, _landingDepth, _storyFlowGlobal.RazivodFallPercentage.Clamp01());
        _text.Text = $"{(depth * Metres.PerUnit).RoundToInt()} m";
    }

    Wait Play(string clip)
    {
        _quickAnim.Play(clip);
        return Wait.Seconds(_quickAnim.GetAnimationClip(clip)?.Length ?? 0);
    }

    void Show(bool isShown)
    {
        _container.SetActive(isShown);
        _canvas.enabled = isShown;
    }
}
