using Engine;

namespace Blastrix.Tests;

/// <summary>The running game, with shortcuts for its ads.</summary>
public abstract class AdsGame : GameStart
{
    protected static HouseAdNetwork Network => (HouseAdNetwork)AdNetwork.Current;
    protected static IBlastrixAdsService Ads => GlobalServices.GetService<IBlastrixAdsService>();
    protected static bool IsClipPlaying => Network.Screen!.IsPlaying;

    protected static BaseAdHandlingDataSet Format(string key) => (BaseAdHandlingDataSet)GlobalDataSets.GetDataSet<IBaseAdHandlingData>(key);

    protected void StartRun(params ContentFile[] more)
    {
        Start(more: more);
        Play("state Release\nwait 0.5");
    }
}
