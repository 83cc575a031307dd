namespace Blastrix;

/// <summary>What the player reads on blasting something that holds.</summary>
public class HoldNotice : DataAsset
{
    public string What = "", Advice = "";
    public Sprite Icon;
}

/// <summary>On a collider that no bomb breaks, or on a parent of it.</summary>
public class Unbreakable : Component
{
    public HoldNotice Notice;
}
