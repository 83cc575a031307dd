using System.Globalization;

namespace Blastrix;

/// <summary>What players see and hear of each hit on a pinball table.</summary>
static class PinballEffects
{
    /// <summary>Shows the points at a position in the world.</summary>
    public static void ShowPoints(SceneObject? blueprint, Vector3 position, float points)
    {
        if (blueprint is null) return;
        var text = GlobalDataSets.GetDataSet<IGOPool>().Retrieve(blueprint)!.GetComponent<FloatingScoreText>()!;
        text.SetTextAndPlay(position, "+" + points.ToString(CultureInfo.InvariantCulture));
    }

    /// <summary>Starts a new trail at the ball's position, or lets the old one fade when the ball disappears.</summary>
    public static void ShowTrail(Body ball, bool isShown)
    {
        foreach (var trail in ball.GetComponentsInChildren<SmoothLineTrailController>())
        {
            if (isShown) trail.Clear();
            trail.emitting = isShown;
        }
    }

    /// <summary>Plays the sound without the echo of the cave, in which quick hits would blur.</summary>
    public static void Play(AudioClip? clip, Vector3 position) => PlaySoundExtension.Play(clip, position, 1, bypassReverbZones: true);
}
