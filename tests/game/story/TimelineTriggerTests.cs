using Engine;

namespace Blastrix.Tests;

/// <summary>Triggers with a timeline of one second, placed on the unit of the real game.</summary>
public class TimelineTriggerTests : GameStart
{
    static DS_Blastrix Unit => BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
    static bool IsUnlocked(string item) => Item(item).GetDataSet<DS_LockedItem>().IsUnlocked;
    static bool IsShown(Actor trigger) => trigger.GetDataSet<DS_TimelineTrigger>().Container.ActiveSelf;

    static ContentFile Trigger(string name, string item, string state) => ContentFile.FromText($"{name}.json", $$"""
        { "blueprint": { "extends": "TimelineTrigger",
            "set": { "BrixItemKeyManifest.value": "{{item}}", "Container/TimelineDirector.cues": [{ "At": 1 }] },
            "children": [{ "name": "Working", "components": [{{state}}] }] } }
        """);

    Actor Place(string blueprint, float seconds)
    {
        var trigger = Objects.Clone(Assets.Find<SceneObject>(blueprint)!).GetComponent<Actor>()!;
        trigger.transform.Position = BRIXPlayerHelper_Blastrix.MovementTransform.Position;
        game.Seconds(seconds);
        return trigger;
    }

    [Fact]
    public void A_find_unlocks_its_item_only_after_its_whole_timeline_and_never_shows_again()
    {
        Start(null,
            Trigger("Late", "Sawing", """{ "type": "State_UnlockItemOnTimelineTrigger", "unlockOnExit": true, "initialGivenCount": 3 }"""),
            Trigger("WithPopup", "Hammer",
                """{ "type": "State_UnlockItemOnTimelineTriggerWithPopup", "unlockedPanelKey": "FoundPanel" }"""),
            ContentFile.FromText("FoundPanel.json", """{ "blueprint": { "extends": "LoadablePanel" } }"""),
            ContentFile.FromText("FoundKey.json",
                """{ "list": "LoadablePanelKey", "assets": [{ "name": "FoundPanel", "group": "Overlays" }] }"""));
        Play("state Release\nnolevels");

        Place("Late", 0.5f).StopIfNot();
        game.Seconds(1);
        Assert.False(IsUnlocked("Sawing"));

        var late = Place("Late", 1.5f);
        Assert.False(IsShown(late));
        Assert.Equal(3, Count("Sawing"));
        late.StopIfNot();
        Assert.True(IsUnlocked("Sawing"));
        Assert.False(IsShown(Place("Late", 0.2f)));
        Play("push Great\nwait 1"); // the game is paused behind the panel about the new bomb

        var panels = GlobalServices.GetService<IToggleableProvideService>();
        Place("WithPopup", 2);
        Assert.True(IsUnlocked("Hammer"));
        Assert.True(panels.GetToggleableIfPrepared("FoundPanel", out var panel) && panel.GetDataSet<DS_IToggleable>().IsOpened);
        ToggleableRequestProvider.CloseToggleable("FoundPanel");
        game.Seconds(1);
        Assert.False(panels.IsToggleablePrepared("FoundPanel"));
    }

    [Fact]
    public void Items_on_loan_are_returned_when_the_state_exits()
    {
        Start(null,
            Trigger("Stock", "Sawing", """{ "type": "State_TimelineTriggerWeapon", "setCount": 50 }"""),
            Trigger("GunTrigger", "MachineGun", """{ "type": "State_EnemyFightGunTimelineTrigger", "gunKey": "MachineGun" }"""));
        Play("state Release\nnolevels\nown Sawing 2\npush Great\nwait 1");

        var stock = Place("Stock", 1.5f);
        Assert.Equal(50, Count("Sawing"));
        Play("own Sawing 17");
        stock.StopIfNot();
        Assert.Equal(2, Count("Sawing"));

        Play("own Sawing 0\nown DefaultBomb 0");
        stock = Place("Stock", 1.5f);
        Assert.Equal(Item("Sawing"), Unit.SelectedBombKey);
        stock.StopIfNot();
        Assert.Equal(Unit.DefaultBomb, Unit.SelectedBombKey);

        var selected = Unit.SelectedBombKey;
        var gun = Place("GunTrigger", 1.5f);
        Assert.Equal(Item("MachineGun"), Unit.SelectedBombKey);
        gun.StopIfNot();
        Assert.Equal(selected, Unit.SelectedBombKey);
        Assert.DoesNotContain(Item("MachineGun"), Unit.SelectedBombKeys);

        Play("own Sawing 2");
        Place("Stock", 1.5f);
        DefaultPlayerInventory.SaveData();
        Assert.Equal(50, Count("Sawing"));
        Kill();
        Start();
        Play("wait 1");
        Assert.Equal(2, Count("Sawing"));
    }
}
