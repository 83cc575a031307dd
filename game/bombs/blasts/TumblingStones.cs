namespace Blastrix;

/// <summary>Stones that a blast throws up. They tumble, lie on the ground a while and shrink away; then the object is deactivated.</summary>
public class TumblingStones : Component
{
    /// <summary>Lying about at a time. Later blasts throw none until some are gone.</summary>
    const int MostStones = 16;
    /// <summary>Smaller blasts throw no stones.</summary>
    const float SmallestBlast = 0.7f;
    const float Outwards = 3, Up = 4.5f, Spin = 600;
    const float SmallestSize = 0.65f, LargestSize = 1.1f;
    const float ShrinkingTime = 0.4f;

    static readonly Wait lying = Wait.Seconds(1.6f), shrinking = Wait.Seconds(ShrinkingTime);
    static int stonesAbout;

    /// <summary>The pieces that fly with them, whose colour they take.</summary>
    [Authored] ParticleSystem _pieces = null!;
    [Authored] Body[] _stones = [];
    Vector3[] places = [];
    int thrown;

    static TumblingStones() => Statics.OnReset(() => stonesAbout = 0);

    protected override void WhenCreated() => places = [.. _stones.Select(stone => stone.transform.LocalPosition)];

    protected override void WhenEnabled()
    {
        foreach (var stone in _stones) stone.sceneObject.SetActive(false);
        StartRoutine(Tumble());
    }

    protected override void WhenDisabled()
    {
        stonesAbout -= thrown;
        thrown = 0;
    }

    IEnumerator Tumble()
    {
        // By then the hole is cut and its ground is known.
        yield return Wait.Step;
        if (transform.WorldScale.X >= SmallestBlast) Throw();
        if (thrown > 0)
        {
            yield return lying;
            foreach (var stone in _stones) stone.transform.ScaleTo(0, ShrinkingTime);
            yield return shrinking;
        }
        while (_pieces.IsPlaying) yield return null;
        sceneObject.SetActive(false);
    }

    void Throw()
    {
        thrown = Math.Min(_stones.Length, MostStones - stonesAbout);
        stonesAbout += thrown;
        var dice = Chance.Cosmetic;
        for (var i = 0; i < thrown; i++)
        {
            var stone = _stones[i];
            Tweens.Kill(stone.transform);
            stone.transform.LocalPosition = places[i];
            stone.transform.LocalScale = new(SmallestSize + (LargestSize - SmallestSize) * dice.NextSingle());
            stone.GetComponent<SpriteRenderer>()!.Color = _pieces.Color.At(dice.NextSingle());
            stone.sceneObject.SetActive(true);
            stone.Velocity = new(Outwards * (dice.NextSingle() * 2 - 1), Up * dice.NextSingle());
            stone.AngularVelocity = Spin * (dice.NextSingle() * 2 - 1);
        }
    }
}
