/*
 * Registers one callback for the animation phase when the class is first used, which then does
 * each frame's work in a fixed order. Each player updates in its own try, so one that fails is
 * logged and the rest still run.
 */
namespace Engine;

/// <summary>Updates all animations once per frame: first the tweens, then the authored ones.</summary>
static class Animations
{
    static Animations() => Loop.Add(Phase.Animation, static () =>
    {
        Tweens.Advance();
        foreach (var player in ClipPlayer.Running)
            try { player?.Update(); }
            catch (Exception error) { Log.Exception(error, player); }
        ClipPlayer.Running.Close();
        foreach (var player in TweenClipPlayer.Running)
            try { player?.Update(); }
            catch (Exception error) { Log.Exception(error, player); }
        TweenClipPlayer.Running.Close();
        foreach (var animator in Animator.Running)
            try { animator?.Update(); }
            catch (Exception error) { Log.Exception(error, animator); }
        Animator.Running.Close();
        // Timelines follow the animators because an animation track writes over the animator's
        // pose.
        foreach (var timeline in TimelineDirector.Running)
            try { timeline?.Update(); }
            catch (Exception error) { Log.Exception(error, timeline); }
        TimelineDirector.Running.Close();
    });
}
