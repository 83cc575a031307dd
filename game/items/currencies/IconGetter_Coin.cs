namespace Blastrix;

/// <summary>
/// The icons of coins: a pile whose size depends on the amount, or for flying coins a series of single ones at different angles.
/// </summary>
public class IconGetter_Coin : IconGetter_ItemCountSprite
{
    [Authored] List<Sprite> _flowingImageSprites = [];
    int _lastItemFlowGivenIndex;

    public Sprite? GetIcon(IIconRequester requester)
    {
        if (requester.RequestID is not ("ItemFlow" or "GoblinCoin")) return base.SpriteFor(requester);
        var sprite = _flowingImageSprites[_lastItemFlowGivenIndex];
        _lastItemFlowGivenIndex = (_lastItemFlowGivenIndex + 1) % _flowingImageSprites.Count;
        return sprite;
    }

    protected override Sprite? SpriteFor(IIconRequester requester) => GetIcon(requester);
}
