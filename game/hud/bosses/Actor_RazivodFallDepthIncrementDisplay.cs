/*
 * Shows a running depth while the story flow reports the fall. The change event, or OnBegin for a
 * fall already under way, starts CountMetres, which fades the display in, rewrites the number each
 * frame and, once the flag is off, fades it out and hides it.
 */
namespace Blastrix;

/// <summary>Counts up the metres of the long fall, which are far more than the unit's real depth.</summary>
public class Actor_RazivodFallDepthIncrementDisplay : Actor
{
    /// <summary>In world units.</summary>
    const float FakeDepth = 1000;

    [Authored] SceneObject _container;
    [Authored] QuickAnimComponent _quickAnim;
    [Authored] Label _text;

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
        // The end of a fall needs no step here: the loop in CountMetres sees the flag and fades
        // out.
        if (!isFalling) return;
        // A new fall can begin while the last one is still fading out.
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
        // At 0.25 of the fall and a real depth of 40, this gives 0.25 * 1000 + 40 = 290 units,
        // which are then converted to metres.
        var depth = FakeDepth * _storyFlowGlobal.RazivodFallPercentage.Clamp01() + BRIXPlayerHelper_Blastrix.Depth;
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
