/*
 * Drives a CameraRig with one or more RigCamera objects and checks where the rig ends up. A test
 * places cameras with Put, lets the host run some frames and then reads the position of the rig,
 * which changes while frames run and not when a property is set. Tests about the field of view or
 * the viewport also add a Camera to the rig's object.
 */
namespace Engine.Tests;

public sealed class CameraRigTests : IDisposable
{
    readonly HeadlessHost host = new();
    /// <summary>
    /// Field initializers run in order, so the host exists before this first scene object is made.
    /// </summary>
    readonly CameraRig rig = new SceneObject("Rig").AddComponent<CameraRig>();

    public void Dispose() => host.Dispose();

    /// <summary>
    /// Cameras made later are activated later, which decides between equal priorities; the order of
    /// the calls therefore matters.
    /// </summary>
    static RigCamera Put(float x, int priority = 0)
    {
        var camera = new SceneObject($"Camera at {x}").AddComponent<RigCamera>();
        camera.transform.Position = new(x, 0, -10);
        camera.Priority = priority;
        return camera;
    }

    /// <summary>
    /// Camera 1 wins by priority 10. Once it drops to 0 all three are equal, and 3 was activated
    /// last. Switching 2 off and on makes it the latest, and switching it off again gives the view
    /// back to 3.
    /// </summary>
    [Fact]
    public void The_highest_priority_is_shown_and_of_equals_the_last_activated()
    {
        // Without blending the rig jumps to the chosen camera, so Shown can read its exact
        // position at once.
        rig.BlendTime = 0;
        var (near, far, menu) = (Put(1, 10), Put(2), Put(3));
        Assert.Equal(1, Shown());
        near.Priority = 0;
        Assert.Equal(3, Shown());
        far.sceneObject.SetActive(false);
        far.sceneObject.SetActive(true);
        Assert.Equal(2, Shown());
        far.sceneObject.SetActive(false);
        Assert.Equal(3, Shown());

        float Shown()
        {
            host.Frames();
            return rig.transform.Position.X;
        }
    }

    /// <summary>
    /// Halfway through the blend X should be near 5 and the field of view near 50; the ranges allow
    /// for easing and for the length of a frame. After 1.1 seconds in total both must have arrived
    /// exactly.
    /// </summary>
    [Fact]
    public void The_rig_blends_from_one_camera_to_the_next()
    {
        var view = rig.sceneObject.AddComponent<Camera>();
        Put(0).FieldOfView = 40;
        // The first camera has nothing to blend from, so it is taken over at once.
        host.Frames(3);
        Assert.False(rig.IsBlending);

        Put(10, 5).FieldOfView = 60;
        host.Seconds(0.5f);
        Assert.True(rig.IsBlending);
        Assert.InRange(rig.transform.Position.X, 4, 6);
        Assert.InRange(view.FieldOfView, 48, 52);
        host.Seconds(0.6f);
        Assert.Equal((false, 10f, 60f), (rig.IsBlending, rig.transform.Position.X, view.FieldOfView));
    }

    /// <summary>
    /// The unit falls 25 units in 50 frames while the rig blends between two cameras that both
    /// follow it. A blend that started from a fixed point would fall behind; the tolerance of 0.51
    /// allows little more than the 0.5 of one frame.
    /// </summary>
    [Fact]
    public void A_falling_target_stays_in_view_while_the_cameras_that_follow_it_change()
    {
        var unit = new SceneObject("Unit").transform;
        RigCamera near = Put(0), far = Put(0, 5);
        foreach (var camera in new[] { near, far }) (camera.Follow, camera.Lag) = (unit, 0);
        // With the preferred camera off, the rig settles on the near one first, so switching it on
        // again starts a blend.
        far.sceneObject.SetActive(false);
        host.Frames(3);

        far.sceneObject.SetActive(true);
        for (var frame = 0; frame < 50; frame++)
        {
            unit.Position += new Vector3(0, -0.5f, 0);
            host.Frames();
            Assert.True(rig.IsBlending);
            Assert.Equal(unit.Position.Y, rig.transform.Position.Y, 0.51f);
        }
    }

    /// <summary>
    /// The sum is 4 + 0.1 for X, -20 + 1 for Y and 0 - 12 for Z. The camera's own Z of -10 plays no
    /// part once it follows a target.
    /// </summary>
    [Fact]
    public void The_camera_follows_the_drawn_position_of_its_target_with_an_offset()
    {
        var unit = new SceneObject("Unit").transform;
        var camera = Put(0);
        (camera.Follow, camera.Offset, camera.Lag) = (unit, new(0, 1, -12), 0);
        unit.Position = new(4, -20, 0);
        unit.DrawnShift = new() { Matrix = Matrix4x4.CreateTranslation(0.1f, 0, 0) };
        host.Frames();
        Assert.Equal(new(4.1f, -19, -12), rig.transform.Position);
    }

    /// <summary>
    /// The middle is weighted: (-10 * 3 + 10 * 1) / 4 = -5. The lighter target is then 15 units
    /// away from it, and must still be in view.
    /// </summary>
    [Fact]
    public void A_group_is_framed_whole_and_the_heavier_target_nearer_to_the_middle()
    {
        var group = new SceneObject("Group").AddComponent<TargetGroup>();
        foreach (var (x, weight) in new[] { (-10f, 3f), (10f, 1f) })
        {
            var target = new SceneObject("Target").transform;
            target.Position = new(x, 0, 0);
            group.Targets.Add(new() { Target = target, Weight = weight });
        }
        var view = rig.sceneObject.AddComponent<Camera>();
        Put(0).Follow = group.transform;
        host.Frames();

        Assert.Equal(-5, rig.transform.Position.X);
        foreach (var target in group.Targets) Assert.InRange(view.WorldToViewportPoint(target.Target!.Position).X, 0.01f, 0.99f);
    }

    /// <summary>
    /// At distance 6 and 90 degrees the view reaches 6 units up and down, and 8 to each side at
    /// 1280 × 960. The room spans 20 to 40, so the rig stops at 40 - 8 = 32. At 2560 the view is 32
    /// wide, more than the room, and the rig stays in its centre at 30. The room is just 4 high, so
    /// Y is centred at 0 whenever there is a limit.
    /// </summary>
    [Theory]
    [InlineData(1280, 20, 32)]    // wider than the view: follows the unit up to the wall
    [InlineData(2560, 20, 30)]    // the whole room fits
    [InlineData(1280, 0, 47)]     // no limit
    public void The_view_stays_inside_the_rectangle_of_the_camera(int windowWidth, float roomWidth, float x)
    {
        Screen.Resize(windowWidth, 960);
        var room = new SceneObject("Room").transform;
        room.Position = new(30, 0, 0);
        var unit = new SceneObject("Unit").transform;
        unit.Position = new(47, 5, 0);
        var camera = Put(0);
        camera.transform.SetParent(room, false);
        (camera.Follow, camera.Offset, camera.FieldOfView) = (unit, new(0, 0, -6), 90);
        // The rectangle is relative to the parent of the camera: it is centred on zero here, while
        // the room stands at 30.
        camera.Room = new(-roomWidth / 2, -2, roomWidth, 4);
        host.Frames();
        Assert.Equal((x, roomWidth > 0 ? 0 : 5), (rig.transform.Position.X, rig.transform.Position.Y));
    }

    [Fact]
    public void A_path_is_run_by_its_position()
    {
        var path = new SceneObject("Path").transform;
        // The points are children of the path and are run through in the order in which they are
        // added.
        foreach (var x in new[] { 0f, 10, 20 }) new SceneObject("Point", path).transform.Position = new(x, 5, -10);
        var camera = Put(0);
        camera.Path = path;
        foreach (var (share, x) in new[] { (0f, 0f), (0.5f, 10f), (1f, 20f) })
        {
            camera.PathPosition = share;
            host.Frames();
            Assert.Equal(new(x, 5, -10), rig.transform.Position);
        }
    }

    /// <summary>
    /// The shake may swing both ways, so its size is measured without sign. After 60 frames Y must
    /// be exactly 0 again; a remainder would let the camera drift with each impulse.
    /// </summary>
    [Fact]
    public void An_impulse_shakes_and_dies_away()
    {
        Put(0);
        host.Frames();
        CameraImpulse.Raise(rig.transform.Position, new(0, -1, 0));
        var furthest = 0f;
        for (var i = 0; i < 60; i++)
        {
            host.Frames();
            furthest = Math.Max(furthest, MathF.Abs(rig.transform.Position.Y));
        }
        Assert.InRange(furthest, 0.3f, 1.2f);
        Assert.Equal(0, rig.transform.Position.Y);
    }
}
