using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class MiniMapRegistryTests : Yard
{
    readonly DS_MiniMapGlobal map = new();

    [Theory]
    [InlineData(0, 0, true)]     // a point on the left edge
    [InlineData(10, 0, false)]   // and on the right one
    [InlineData(-1, 2, false)]   // a square that only touches the window
    [InlineData(-0.9f, 2, true)]
    public void A_content_is_visible_where_it_overlaps_the_window(float x, float size, bool isVisible) =>
        Assert.Equal(isVisible,
            map.AddMiniMapContent<MiniMapContent>("a", null, new(new Vector2(x, 5), size)).IsVisible(new(0, 0, 10, 10)));

    [Fact]
    public void A_removed_content_keeps_its_id_for_the_listeners_and_is_reused_clean()
    {
        var (icon, hidden, heard) = (new SceneObject("Icon"), new DS_RadarDetectable(), new List<string>());
        map.OnMiniMapContentAdded += content => heard.Add($"+{content.ContentID}");
        map.OnMiniMapContentRemoved += content => heard.Add($"-{content.ContentID} {content.Tag}");
        MiniMapContent_RadarDetectablePointer Add(string id) =>
            map.AddMiniMapContent<MiniMapContent_RadarDetectablePointer>(id, icon, default);

        var first = Add("a");
        Assert.Same(first, Add("a"));
        first.RadarDetectableData = hidden;
        Assert.Equal(MiniMapContentTag.SonarDetectable, first.Tag);
        Assert.Null(first.MiniMapPanelBlueprint);
        first.VisibleInMiniMapPanelIfUnDetected = true;
        Assert.Same(icon, first.MiniMapPanelBlueprint);

        map.RemoveMiniMapContent<MiniMapContent_RadarDetectablePointer>("a");
        map.RemoveMiniMapContent<MiniMapContent_RadarDetectablePointer>("a");
        Assert.Same(first, Add("b"));
        Assert.Equal(["+a", "-a None", "+b"], heard);
        Assert.False(first.VisibleInMiniMapPanelIfUnDetected);
        hidden.IsDetected = true;
        hidden.IsDetected = false;
        Assert.Equal(MiniMapContentTag.None, first.Tag);
    }
}
