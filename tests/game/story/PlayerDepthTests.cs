namespace Blastrix.Tests;

public class PlayerDepthTests : GameStart
{
    [Fact]
    public void The_long_fall_counts_only_on_the_way_to_the_core()
    {
        Start();
        Play("state Release");
        var depth = GlobalServices.GetService<IPlayerDepthProvider>();
        Assert.Equal(14800, depth.GetMultipliedDepth(740));
        Assert.Equal(34820, depth.GetMultipliedDepth(741));

        DS_StoryFlowGlobal.GlobalSingle.PathOfCoreMap = null;
        Assert.Equal(18000, depth.GetMultipliedDepth(900));
    }
}
