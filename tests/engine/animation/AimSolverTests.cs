namespace Engine.Tests;

public class AimSolverTests : IDisposable
{
    readonly HeadlessHost game = new();

    public void Dispose() => game.Dispose();

    [Theory]
    [InlineData("\"position\": [1, 0]")]
    [InlineData("\"scale\": [-2, 2, 1]")]
    [InlineData("\"rotation\": [0, 180, 0]")]
    public void A_barrel_beside_its_joint_points_at_the_position_until_it_is_switched_off(string figurePose)
    {
        Content.Load([ContentFile.FromText("Gunner.json", $$"""
            { "blueprint": { {{figurePose}}, "components": [{ "type": "AimSolver", "joint": "Arm", "aimTransform": "Arm/Barrel" }],
                "children": [{ "name": "Arm", "position": [0, 1], "rotation": 10, "children": [{ "name": "Barrel", "position": [0.6, 0.2] }] }] } }
            """)]);
        var solver = Objects.Clone(Assets.Find<SceneObject>("Gunner")!).GetComponent<AimSolver>()!;
        var target = new Vector3(-3, 5, 0);
        solver.AimPosition = target;
        game.Frames(3);
        Assert.Equal(1, Vector3.Dot(solver.Forward, Vector3.Normalize(target - solver.AimTransform.Position)), 0.001f);

        solver.enabled = false;
        Assert.Equal(10, solver.AimTransform.Parent!.LocalEulerAngles.Z, 0.01f);
    }
}
