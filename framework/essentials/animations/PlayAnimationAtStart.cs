namespace Norvane;

/// <summary>Plays an animation when its scene starts, optionally for a part of the body only.</summary>
[Toolkit]
public class PlayAnimationAtStart : Component
{
    [Authored] BodyMask? _avatarMask;
    [Authored] int _layer;
    [Authored] AnimationPlayer _animPlayer;
    [Authored] AnimPlayerPlayDataSetup? _setup;

    protected override void WhenStarted()
    {
        if (_avatarMask.IsAlive())
        {
            var layer = _animPlayer.Layer(_layer);
            (layer.Mask, layer.Weight) = (_avatarMask, 1);
        }
        if (_setup.IsAlive()) _animPlayer.Play(_setup.PlayData.AnimPlayerTransition!, _layer);
    }
}
