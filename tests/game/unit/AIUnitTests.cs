using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class AIUnitTests : Yard
{
    [Theory]
    [InlineData(0, 0.3f)]
    [InlineData(30, 0.3f)]
    [InlineData(30, 0)]   // must not hang
    public void Steering_wobbles_within_its_angle_and_lets_go_on_exit(float angle, float duration)
    {
        var unit = Unit("""
            "State_BrixAI_SetDirectionToDown", "State_BrixAI_DirectedMove"
            """, $$"""
            "MNF_Input", { "type": "MNF_BrixAI_DirectedMoving", "randomMoving": { "DirectableAngle": {{angle}}, "DirectionChangeDuration": {{duration}} } }
            """);
        var input = unit.GetDataSet<DS_InputDataset>();
        var widest = 0f;
        for (var frame = 0; frame < 240; frame++)
        {
            game.Frames();
            widest = MathF.Max(widest, MissileSteps.AngleBetween(input.InputDirection.XYZ(), -Vector3.UnitY));
        }
        Assert.InRange(widest, angle / 3, angle + 0.1f);
        Assert.True(input.HasInput && input.HasDirectionalInput);

        unit.StopIfNot();
        game.Frames(2);
        Assert.False(input.HasInput || input.HasDirectionalInput || input.Input != 0);
    }

    [Fact]
    public void A_patrol_goes_left_pauses_and_goes_right()
    {
        var unit = Unit("""{ "type": "State_BrixAI_Patroll", "patrollMoveDuration": 1, "waitDurationBeforeChangeDirection": 1 }""", "\"MNF_Input\"");
        game.Seconds(0.5f);
        foreach (var side in (float[])[-1, 0, 1, 0, -1])
        {
            Assert.Equal(side, unit.GetDataSet<DS_InputDataset>().InputDirection.X);
            game.Seconds(1);
        }
    }
}
