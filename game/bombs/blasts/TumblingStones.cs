namespace Blastrix;

/// <summary>Stones that a blast throws up. They tumble, lie on the ground for a while and shrink; then the object is deactivated.</summary>
public class TumblingStones : Component
{
    /// <summary>The maximum number of stones at a time. Later blasts throw none until some are gone.</summary>
    const int MaxStones = 16;
    /// <summary>Smaller blasts throw no stones.</summary>
    const float SmallestBlast = 0.7f;
    const float Outwards = 3, Up = 4.5f, Spin = 600;
    const float SmallestSize = 0.65f, LargestSize = 1.1f;
    const float ShrinkingTime = 0.4f;

    static readonly Wait _lying = Wait.Seconds(1.6f), _shrinking = Wait.Seconds(ShrinkingTime);
    static int _stonesAbout;

    /// <summary>The debris of the same blast, whose colour they get.</summary>
    [Authored] ParticleSystem _pieces;
    [Authored] Body[] _stones = [];
    Vector3[] _places = [];
    int _thrown;

    static TumblingStones() => Statics.OnReset(() => _stonesAbout = 0);

    protected override void WhenCreated() => _places = [.. _stones.Select(stone => stone.transform.LocalPosition)];

    protected override void WhenEnabled()
    {
        foreach (var stone in _stones) stone.sceneObject.SetActive(false);
        StartRoutine(Tumble());
    }

    protected override void WhenDisabled()
    {
        _stonesAbout -= _thrown;
        _thrown = 0;
    }

    IEnumerator Tumble()
    {
        // After the next physics step the hole has been cut and the ground's colour is set.
        yield return Wait.Step;
        if (transform.WorldScale.X >= SmallestBlast) Throw();
        if (_thrown > 0)
        {
            yield return _lying;
            foreach (var stone in _stones) stone.transform.ScaleTo(0, ShrinkingTime);
            yield return _shrinking;
        }
        while (_pieces.IsPlaying) yield return null;
        sceneObject.SetActive(false);
    }

    void Throw()
    {
        _thrown = Math.Min(_stones.Length, MaxStones - _stonesAbout);
        _stonesAbout += _thrown;
        var dice = Chance.Cosmetic;
        for (var i = 0; i < _thrown; i++)
        {
            var stone = _stones[i];
            Tweens.Kill(stone.transform);
            stone.transform.LocalPosition = _places[i];
            stone.transform.LocalScale = new(SmallestSize + (LargestSize - SmallestSize) * dice.NextSingle());
            stone.GetComponent<SpriteRenderer>()!.Color = _pieces.Color.At(dice.NextSingle());
            stone.sceneObject.SetActive(true);
            stone.Velocity = new(Outwards * (dice.NextSingle() * 2 - 1), Up * dice.NextSingle());
            stone.AngularVelocity = Spin * (dice.NextSingle() * 2 - 1);
        }
    }
}
