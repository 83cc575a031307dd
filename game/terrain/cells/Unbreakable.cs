namespace Blastrix;

/// <summary>The text that players see when a blast has hit something unbreakable.</summary>
public class HoldNotice : DataAsset
{
    public string What = "", Advice = "";
    public Sprite Icon;
}

/// <summary>Marks a collider, or all colliders below its object, as unbreakable by bombs.</summary>
public class Unbreakable : Component
{
    public HoldNotice Notice;
}

/// <summary>Something unbreakable that can let the player's unit pass.</summary>
public interface IPassable
{
    bool IsPassable { get; }
}
