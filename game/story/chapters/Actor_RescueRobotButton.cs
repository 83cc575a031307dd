namespace Blastrix;

/// <summary>The button over the trapped robot.</summary>
public interface IRescueRobotButton
{
    void Show(Actor_RescueRobotMission actor);
    void Hide();
}

public class Actor_RescueRobotButton : WorldButtonActor<IRescueRobotButton>, IRescueRobotButton
{
    Actor_RescueRobotMission? _rescueRobotMission;

    public void Show(Actor_RescueRobotMission actor)
    {
        _rescueRobotMission = actor;
        FollowingButton.Activate(actor.RobotTransform);
    }

    public void Hide() => FollowingButton.Deactivate();

    protected override void OnPressed()
    {
        _rescueRobotMission!.RescueRobot();
        Hide();
    }
}
