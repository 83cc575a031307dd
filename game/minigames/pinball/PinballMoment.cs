namespace Blastrix;

/// <summary>Celebrates that the player has completed something on a pinball table.</summary>
public class PinballMoment : Component
{
    [Authored] AudioClip? _sound;
    [Authored] SceneObject? _floatingText;
    /// <summary>These flash until the leader of their light show changes its effect.</summary>
    [Authored] PinballCircularLightGroup[] _rings = [];

    public void Play(string text)
    {
        PinballEffects.Play(_sound, transform.Position);
        PinballEffects.ShowText(_floatingText, transform.Position, text);
        foreach (var ring in _rings) ring.StartEffect(PinballCircularLightGroup.LightEffect.FlashAll);
    }
}
