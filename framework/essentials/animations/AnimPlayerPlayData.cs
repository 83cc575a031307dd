namespace Norvane;

/// <summary>An animation to play, and what became of its latest play.</summary>
public class AnimPlayerPlayData
{
    [Authored] string _key = "";
    [Authored("transition")] ITransition? _animPlayerTransition;
    [Authored] float _speed = 1;

    public string Key => _key;
    public ITransition? AnimPlayerTransition => _animPlayerTransition;
    public AnimationPlayer? LatestAnimPlayer { get; private set; }
    public AnimationState? PrimeState { get; private set; }

    public void PlayOnAnimPlayer(AnimationPlayer animPlayer)
    {
        if (_animPlayerTransition is null) return;
        LatestAnimPlayer = animPlayer;
        PrimeState = animPlayer.Play(_animPlayerTransition);
        PrimeState.Speed = _speed;
    }
}
