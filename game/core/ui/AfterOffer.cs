namespace Blastrix;

/// <summary>Shows a button a moment later than the offer beside it, for players who are still pressing the key of the last button.</summary>
public class AfterOffer : FadingGroup
{
    const float SecondsToRead = 2.5f;

    [Authored] SceneObject _offer;
    float _enabledAt;

    protected override bool IsInTheWay => _offer.IsActive && Clock.RealNow - _enabledAt < SecondsToRead;

    protected override void WhenEnabled() => _enabledAt = Clock.RealNow;
}
