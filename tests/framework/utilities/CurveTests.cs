/*
 * Checks helpers that measure and reshape animation curves, and a ProgressFlow that can change
 * direction halfway. The curve tests use shapes with known areas and slopes, while the flow test
 * advances a HeadlessHost clock frame by frame.
 */
namespace Norvane.Tests;

public class CurveTests
{
    [Fact]
    public void Slopes_and_areas_follow_the_curve()
    {
        var line = AnimationCurve.Linear(0, 0, 1, 1);
        Assert.Equal(0.5f, line.AreaUnderCurve(1, 1), 0.0001f);
        // The area is scaled by width and height: 0.5 * 4 * 6 = 12.
        Assert.Equal(12, line.AreaUnderCurve(4, 6), 0.001f);
        Assert.Equal(0, new AnimationCurve(new Keyframe(0, 3)).AreaUnderCurve(1, 1));
        Assert.Equal(6, AnimationCurve.Constant(0, 3, 2).Integrate(0, 3, 7), 0.0001f);
        Assert.Equal(1, line.Differentiate(0), 0.001f);

        var ease = AnimationCurve.EaseInOut(0, 0, 1, 1);
        Assert.Equal(0.5f, ease.AreaUnderCurve(1, 1), 0.0001f);
        // The ease is 3t² - 2t³, whose slope in the middle is 1.5.
        Assert.Equal(1.5f, ease.Derivative(20, 0).Evaluate(0.5f), 0.01f);
        // A straight line has one slope throughout, so two keys are enough to describe it.
        Assert.Equal(2, line.Derivative(20, 0.01f).Length);
        Assert.True(ease.Derivative(20, 0.05f).Length is > 2 and < 20);
    }

    [Fact]
    public void A_curve_can_be_made_of_straight_lines()
    {
        var curve = new AnimationCurve(new Keyframe(0, 0, 9, 9), new Keyframe(1, 2, 9, 9), new Keyframe(3, 2, 9, 9));
        curve.MakeLinear();
        // The tangents of 9 are replaced by the slopes between neighbouring keys, 2 and then 0.
        // The outer sides of the first and last key have no neighbour and become 0.
        Assert.Equal([(0, 2), (2, 0), (0, 0)], curve.Keys.Select(key => (key.InTangent, key.OutTangent)));
    }

    [Fact]
    public void A_flow_turned_round_goes_back_in_the_time_it_took()
    {
        using var game = new HeadlessHost();
        game.Frames();
        var flow = new ProgressFlow();
        flow.Initialize();
        Assert.Equal((0, true, true), (flow.GetValue(), flow.IsEmpty, flow.IsFinished));

        flow.SetToHindering();
        // Hindering starts from a full value at once, without an update.
        Assert.Equal(1, flow.GetValue());
        Run(6);
        Assert.True(flow.IsEmpty && flow.IsFinished);
        flow.SetToAdvancing();
        Run(2);
        flow.SetToHindering();
        // Two frames of 0.1 seconds had passed while advancing, so the way back takes 0.2.
        Assert.Equal(0.2f, flow.DynamicDuration, 0.0001f);

        void Run(int frames)
        {
            for (; frames > 0; frames--)
            {
                // The clock moves first, so that the update sees the new frame's time.
                game.Frames(1, 0.1f);
                flow.Update();
            }
        }
    }
}
