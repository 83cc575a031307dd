namespace Blastrix;

/// <summary>Warns of a strike: the child "Progress" of a pooled indicator grows until it fills the area that will be hit.</summary>
public static class Telegraph
{
    /// <summary>The indicator returns to its pool after the strike. It continues even if the state that placed it exits.</summary>
    public static void Run(SceneObject indicator, Vector3 startScale, float seconds, Action strike)
    {
        var progress = indicator.transform.Find("Progress")!;
        progress.LocalScale = startScale;
        progress.ScaleTo(Vector3.One, seconds).Eased(Ease.Linear).Then(() =>
        {
            try { strike(); }
            finally { indicator.GetComponent<GOPoolMember>()!.ReturnToPool(); }
        });
    }
}
