namespace Norvane.Tests;

/// <summary>A figure with a few bones that the player steers.</summary>
public class FigureMovementTests : Workshop
{
    const string figure = """
        { "type": "ConfiguredUpdateHandler", "updateConfiguration": ["Input", "Speed", "Look"], "lateUpdateConfiguration": ["View"], "initializeAtAwake": true },
        "TarvosMovingObjectManifest", "TarvosLivingManifest",
        { "type": "TarvosAnimatedObjectManifest", "animPlayer": "Body", "animator": "Body", "animatorMotion": "Body" },
        { "type": "NumericAttributeListManifest", "attributeList": [{ "Key": "Pace", "current": 5 }, { "Key": "Rate", "current": 90 }] },
        { "type": "TarvosCharacterLocomotionManifest", "baseBodyAirborne": { "Key": "Air", "value": "Fall" }, "baseBodyGrounded": { "Key": "Ground", "value": "Walk" } },
        { "type": "TarvosCameraManifest", "cameraTransform": { "Key": "Eye", "value": "Eye" }, "cameraFollowTarget": { "Key": "Follow", "value": "Follow" },
          "cameraLookAtTarget": { "Key": "LookAt", "value": "LookAt" } },
        """;
    const string parts = """
        , { "name": "Eye" }, { "name": "Follow" }, { "name": "LookAt" }
        , { "name": "Body", "components": ["AnimationPlayer", "Animator", "AnimatorMotion", { "type": "HumanoidBodyTransform", "animator": "." }], "children": [
            { "name": "Hips", "position": [0, 0.8, 0], "children": [{ "name": "LowerSpine", "children": [{ "name": "MiddleSpine", "position": [0, 0.4, 0], "children": [
              { "name": "UpperSpine", "children": [{ "name": "RightShoulder", "children": [{ "name": "RightUpperArm", "children": [{ "name": "RightLowerArm", "children": [
                { "name": "RightHand", "position": [0.5, 0, 0], "children": [{ "name": "RightHand_grab" }] }] }] }] }] }] }] }] }] }
        """;

    CoreActor actor = null!;
    MovementDataSet movement = null!;
    MoveInputDataSet input = null!;

    static ContentFile Gait(string name) => ContentFile.FromText(name + ".json", $$"""
        { "blueprint": {
            "components": [{ "type": "CoreActor", "running": "Work", "stopActions": "ReturnPool", "poolMember": "." }, "GOPoolMember", "CoreManifest",
              { "type": "SlotOccupierManifest", "occupiedSlots": [{ "slot": "Legs", "Priority": 0 }] }],
            "children": [{ "name": "Work", "components": [{ "type": "Job", "Lasts": -1 }] }] } }
        """);

    void Take(string states, string more = "", params ContentFile[] files)
    {
        actor = Boss(""" "GOMultiState", """ + states, parts, figure + more, [
            ContentFile.FromText("slots.json", """{ "list": "GenericKey", "assets": ["Input", "Speed", "Look", "View", "Pace", "Rate", "Air", "Ground", "Eye", "Follow", "LookAt", "Legs"] }"""),
            Gait("Walk"), Gait("Fall"), Gait("Kick"), Gait("March"), .. files]);
        actor.ConfiguredUpdateHandler = actor.GetComponent<ConfiguredUpdateHandler>();
        (movement, input) = (actor.GetDataSet<MovementDataSet>(), actor.GetDataSet<MoveInputDataSet>());
        actor.BeginIfNot();
        game.Frames(5);
    }

    [Theory]
    [InlineData(Key.D, 0, 1, 0, 0)]
    [InlineData(Key.W, 90, 1, 0, 0)]       // forwards is where the camera looks
    [InlineData(Key.Space, 0, 0, 1, 0)]
    public void Keys_move_relative_to_the_camera(Key key, float yaw, float x, float y, float z)
    {
        Take("""
            { "type": "TarvosCameraRelativePlayerMoveInput", "inputUpdate": "Input", "cameraTransform": "Eye", "lookInputRelative": false, "alsoSetLookInput": false },
            { "type": "TarvosDesiredVelocityCalculationState", "update": "Speed", "moveSpeed": "Pace" }
            """);
        actor.transform.Find("Eye")!.EulerAngles = new(40, yaw, 0);
        Devices.Set(key, true);
        game.Seconds(0.5f);
        Assert.Equal(0, Vector3.Distance(new(x, y, z), input.MoveInputPercentage), 0.001f);
        Assert.Equal(0, Vector3.Distance(new(5 * x, 0, 5 * z), movement.DesiredMoveVelocity), 0.001f);
        actor.StopIfNot();
        game.Frames(2);
        Assert.Equal(Vector3.Zero, movement.DesiredMoveVelocity);
    }

    [Fact]
    public void The_mouse_looks_around_and_the_cursor_is_free_afterwards()
    {
        Take("""
            { "type": "TarvosPlayerMouseLookInputState", "calculateInput": "Input", "cameraUpdate": "View", "cameraFollowTarget": "Follow", "cameraLookAtTarget": "LookAt" }
            """);
        Assert.True(Cursor.IsLocked);
        var follow = actor.transform.Find("Follow")!;
        Assert.Equal(0, Vector3.Distance(new(0, 1.2f, -1), follow.Position), 0.001f);

        Devices.Move(Mouse.Position + new Vector2(300, 0));     // a quarter turn
        game.Frames();
        Assert.Equal(0, Vector3.Distance(Vector3.UnitX, input.LookInputDirection), 0.001f);
        Assert.Equal(0, Vector3.Distance(new(-1, 1.2f, 0), follow.Position), 0.001f);
        Devices.Move(Mouse.Position + new Vector2(0, 5000));
        game.Frames();
        Assert.Equal(MathF.Sin(75 * MathF.PI / 180), input.LookInputDirection.Y, 0.001f);

        actor.StopIfNot();
        Assert.False(Cursor.IsLocked);
    }

    [Fact]
    public void The_legs_follow_the_ground_and_resume_after_a_kick()
    {
        Take("""
            "TarvosDMRSlotValidatorState", "TarvosDMRSlotOccupyAndReleaseState",
            { "type": "TarvosLocomotionBaseBodyRuleState", "slots": ["Legs"], "airborneLocomotion": "Air", "groundedLocomotion": "Ground" }
            """);
        Assert.Equal("+Fall", Traced());
        movement.IsOnWalkableGround = true;
        Assert.Equal("-Fall +Walk", Traced());

        var kick = actor.StartAnActor(Blueprint("Kick"))!;
        Assert.Equal("-Walk +Kick", Traced());
        kick.CheckoutFinished("Done");
        Assert.Equal("+Walk -Kick", Traced());

        actor.GetDataSet<IVar<SceneObject>>("Ground").Value = Blueprint("March");
        actor.GetDataSet<IVar<SceneObject>>("Air").Value = Blueprint("Kick");   // used from the next jump on
        Assert.Equal("-Walk +March", Traced());
        movement.IsOnWalkableGround = false;
        Assert.Equal("-March +Kick", Traced());
    }

    const string gaits = """
        { "type": "MoltraAnimatedMovementManifest", "playData": { "transition": { "clips": [{ "clip": "Steps", "at": [0, 0] }] } } },
        { "type": "LinearAnimationListManifest", "attributeList": [{ "transition": { "clips": [{ "clip": "Turn", "at": 0 }] } }] },
        """;
    static readonly ContentFile clips = ContentFile.FromText("Clips.json", """
        { "list": "AnimationClip", "assets": [
            { "name": "Steps", "mode": "Loop", "tracks": { "position.z": [[0, 0, 2, 2], [1, 2, 2, 2]] } },
            { "name": "Turn", "length": 0.5, "tracks": { "Hips.rotation.y": [[0, 0], [0.5, 10]] } }] }
        """);

    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 1)]
    [InlineData(2, 2)]
    [InlineData(4, 10)]     // twice as fast as the animation, at its highest speed
    public void Steps_follow_the_speed(float speed, int steps)
    {
        Take("""{ "type": "MoltraMoveAnimation2DState", "updateAnimation": "Speed", "sendFootstepEvents": true, "footstepEvent": "Ended", "maxSpeedAnimFootstepTimer": { "duration": 0.39 } }""", gaits, clips);
        var heard = 0;
        EventRegistry<FootstepArgs>.Register(actor, "Ended", (_, _) => heard++);
        movement.VelocityOutput = new(0, 0, speed);
        game.Seconds(1);
        Assert.Equal(steps, heard);
    }

    [Fact]
    public void A_standing_figure_turns_on_the_spot_until_it_walks()
    {
        Take("""{ "type": "MoltraMoveAnimation2DState", "updateAnimation": "Speed", "useStationaryTurning": true }""", gaits, clips);
        var turn = actor.GetDataSet<LinearAnimationDataSet>();
        input.LookInputDirection = Vector3.Transform(Vector3.UnitZ, Rotations.FromEuler(new(0, 9, 0)));
        game.Frames(2);
        Assert.False(turn.IsPlaying);

        input.LookInputDirection = Vector3.Transform(Vector3.UnitZ, Rotations.FromEuler(new(0, 45, 0)));
        game.Frames();
        Assert.Equal((true, 675), (turn.IsPlaying, MathF.Round(turn.Parameter)));
        game.Frames();
        Assert.Equal(674, turn.Parameter, 0.01f);
        game.Seconds(0.6f);
        Assert.True(turn.PlayingState!.IsPlaying);      // it has not arrived yet

        movement.VelocityOutput = new(0, 0, 2);
        game.Seconds(1);
        Assert.False(turn.PlayingState.IsPlaying);
    }

    [Fact]
    public void Root_motion_replaces_the_initial_velocity_gradually()
    {
        Take("""
            { "type": "MoltraMoveAnimation2DState", "updateAnimation": "Speed" },
            { "type": "TarvosRootMotionDesiredVelocityCalculation", "update": "Look", "useEntranceVelocityMix": true,
              "entranceVelocityMixCurve": [[0, 1], [1, 0]], "entranceVelocityTimer": { "duration": 0.5 } }
            """, gaits, clips);
        actor.StopIfNot();
        movement.VelocityOutput = new(4, 0, 0);
        actor.BeginIfNot();
        game.Frames(2);
        Assert.InRange(movement.DesiredMoveVelocity.X, 3.5f, 4);
        game.Seconds(0.6f);
        Assert.Equal(0, Vector3.Distance(new(0, 0, 2), movement.DesiredMoveVelocity), 0.01f);
        actor.StopIfNot();
        Assert.Equal(Vector3.Zero, movement.DesiredMoveVelocity);
    }

    [Fact]
    public void A_figure_holds_a_tool_and_a_hit_on_a_limb_reaches_it()
    {
        Take(""" "EmptyState" """,
            """{ "type": "TarvosCoreCharacterRigManifest", "animatedCharacterData": { "animPlayer": "Body", "animator": "Body" } },""",
            ContentFile.FromText("grips.json",
                """{ "list": "TransformKey", "assets": [{ "name": "Grip", "transformName": "RightHand_grab" }] }"""),
            ContentFile.FromText("Tool.json", """
                { "blueprint": {
                    "components": ["StatelessActor", "CoreManifest", "TarvosSlotEquipment", { "type": "SlotOccupierManifest", "occupiedSlots": [{ "slot": "Legs", "Priority": 0 }] }],
                    "children": [{ "name": "Look", "position": [3, 3, 3], "components": [{ "type": "BoneSlottedNonSkinnedMesh", "selfMain": "..", "transformKey": "Grip" }, "SpriteRenderer"] }] } }
                """));
        var body = actor.GetComponentInChildren<HumanoidBodyTransform>()!;
        var hand = body.GetBodyPoint(HumanBone.RightHand)!;
        Assert.Equal((hand, hand.GetChild(0), null, null), (body.RightHand, body.GetGrabPoint(HumanBone.RightHand),
            body.GetGrabPoint(HumanBone.LeftHand), body.GetGrabPoint(HumanBone.Head)));

        var tool = Objects.Clone(Blueprint("Tool"), actor.transform).GetComponent<TarvosSlotEquipment>()!;
        tool.SlotInHierarchy();
        var look = actor.GetDataSet<ListDataSet<Renderer>>().List.Single();
        Assert.Equal((hand.GetChild(0), Vector3.Zero), (look.transform.Parent, look.transform.LocalPosition));
        Assert.Single(actor.GetDataSet<OccupiableSlotDataSet>().OccupierList);
        tool.UnslotInHierarchy();
        Assert.Empty(actor.GetDataSet<ListDataSet<Renderer>>().List);
        Assert.Empty(actor.GetDataSet<OccupiableSlotDataSet>().OccupierList);

        var limb = hand.sceneObject.AddComponent<CharacterBodyPart>();
        Assert.Same(actor, ((IColliderOwnerPointer)limb).GetFinalOwner());
        Assert.Same(actor, ((IReferencePointer<IActor>)limb).Pointed);
    }
}
