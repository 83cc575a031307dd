using Engine;

namespace Blastrix.Tests;

/// <summary>The real game, back at the base after its first run.</summary>
public abstract class MenuGame : GameStart
{
    protected static IActor Menu => Objects.FindAll<ToggleableActor>().Single(panel => panel.name == "MenuPanel");
    protected static IInventory Owned => GlobalDataSets.GetDataSet<IInventory>();

    protected static SceneObject InMenu(string path) => Menu.transform.Find("Look/" + path)!.sceneObject;
    protected static SceneObject OnReleasePage(string path) => InMenu("Pages/ReleasePanel/Look/" + path);

    protected void StartAtBase(params ContentFile[] more)
    {
        Start(null, more);
        Play("state Release\nwait 1");
        GoHome();
    }

    protected void GoHome() => Play("push GoHome\nstate Base\nuntil Dig\nwait 1");
    protected void Dig() => Play("push Dig\nstate Release\nwait 1");
}
