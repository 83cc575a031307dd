using Engine;

namespace Blastrix.Tests;

public class ElectricRoomTests : BlastVisit
{
    const string ToDoor = "put 18 -443 2.2\n", ToSwitch = "put 8.4 -439.6 1.6\n";

    static ACS_ElectricRequiredRoom Room => Objects.FindAll<ACS_ElectricRequiredRoom>().Single();
    static bool IsFlashing => Room.transform.Find("Cable/Flash")!.GetComponent<LineRenderer>()!.enabled;

    [Fact]
    public void The_door_opens_only_after_the_switch_is_dug_free_and_turned_on_and_stays_powered()
    {
        Visit("nofinds\n" + ToDoor + "until \"NEEDS ELECTRIC\"\npush Confirm\nwait 0.5");
        Assert.True(IsFlashing);
        Play("put 10.5 -438 0.6\nwait 3\nuntil gone \"TURN ON\"");
        Blast(13, -447);
        Assert.False(IsFlashing);
        Blast(13, -442);
        Assert.True(IsFlashing);

        Play(ToSwitch + "until \"TURN ON\"\npush Confirm\nwait 6\n" + ToDoor
            + "until \"READY TO OPEN!\"\npush Confirm\nwait 0.5");
        Restart("map FirstMap\n" + ToDoor + "wait 1");
        Assert.Equal(ElectricRequiredRoomStatus.Completed, Room.CurrentStatus);
        Assert.True(Room.GetComponentInChildren<Actor_ElectricRequiredRoomSwitch>()!.IsOn);
        Assert.True(Count("Coin") >= 60); // from the golden box
    }

    [Fact]
    public void Going_home_while_the_current_runs_gives_the_camera_back()
    {
        Visit(ToSwitch + "push Confirm\nwait 1\nraise RequestRebase\nstate Base\nwait 6");
        Assert.InRange(GlobalDataSets.GetDataSet<EnCameraDataset>().GamePlayCamera!.transform.Position.Y, -10, 10);
        Play("map FirstMap\n" + ToDoor + "until \"READY TO OPEN!\"");
    }
}
