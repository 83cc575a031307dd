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

    /// <summary>Call this after moving the ball, or it draws a line from its old position.</summary>
    public static void ClearTrail(Body ball)
    {
        foreach (var trail in ball.GetComponentsInChildren<SmoothLineTrailController>()) trail.Clear();
    }

    /// <summary>Plays the sound without the echo of the cave, in which quick hits would blur.</summary>
    public static void Play(AudioClip? clip, Vector3 position) => PlaySoundExtension.Play(clip, position, 1, bypassReverbZones: true);
}
