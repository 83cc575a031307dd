namespace Blastrix;

/// <summary>The base of an icon on the minimap that draws itself from its entry. The map sets the entry before the icon begins.</summary>
public abstract class MiniMapIconActor : Actor
{
    protected readonly RefVar<MiniMapContent> _miniMapContent = new();

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet(_miniMapContent);
    }
}
