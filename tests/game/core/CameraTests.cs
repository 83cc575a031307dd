/*
 * Drives the camera director through its events and checks which rig camera is shown and what it
 * follows. The constructor starts a director whose states answer "ChangeCamera",
 * "ChangeFollowTarget" and their counterparts for ending. Tests raise these through Ask and Look,
 * let time pass with Every, and compare `Shown`, which reads the cameras with a priority above
 * zero. Camera and target are separate wishes: each has its own delay, duration and default, so
 * one can end while the other stands.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>Three cameras, with the near one as the default, and two targets.</summary>
public class CameraTests : GameTest
{
    readonly CoreActor director;
    readonly EnCameraDataset cameras;
    readonly Transform unit, chest;

    public CameraTests()
    {
        // The signals come from the game's own content folder, so the event names raised below are
        // checked against the real wiring. The cameras, keys and targets are made up here.
        Content.Load([
            ContentFile.FromText("signals/Cameras.json", File.ReadAllText(Path.Combine(Folders.Content, "signals/Cameras.json"))),
            ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["Near", "Far", "Show"] }"""),
            ContentFile.FromText("Alarm.json", """{ "type": "EventKey" }"""),
            ContentFile.FromText("Cameras.json", """
                { "blueprint": {
                    "components": [
                      { "type": "CoreActor", "running": "Run" }, "CoreManifest",
                      { "type": "EnCameraManifest",
                        "cameraDataset": { "installGlobal": true, "InitialCameraKey": "Near", "DefaultFollowedTransform": "Unit", "CameraDatas": [
                          { "GenericKey": "Near", "Camera": "Near" }, { "GenericKey": "Far", "Camera": "Far" }, { "GenericKey": "Show", "Camera": "Show" } ] },
                        "followedTransform": { "installGlobal": true } } ],
                    "children": [
                      { "name": "Run", "components": ["MultiStateComponent", "EnCameraSwitchControlState", "EnCameraFollowState",
                        { "type": "SwitchCameraOnEventState", "event": { "key": "Alarm" }, "cameraChangeArgs": { "CameraGenericKey": "Far" } }] },
                      { "name": "Near", "components": ["RigCamera"] }, { "name": "Far", "components": ["RigCamera"] }, { "name": "Show", "components": ["RigCamera"] },
                      { "name": "Unit" }, { "name": "Chest" } ] } }
                """)], typeof(Actor).Assembly, typeof(BasePhysicsDataSet).Assembly);
        director = Objects.Clone(Assets.Find<SceneObject>("Cameras")!).GetComponent<CoreActor>()!;
        director.InitializeIfNot();
        director.BeginIfNot();
        // The data set is installed globally by the director's manifest, so it can be fetched only
        // once the director has been started.
        cameras = GlobalDataSets.GetDataSet<EnCameraDataset>();
        unit = director.transform.Find("Unit")!;
        chest = director.transform.Find("Chest")!;
    }

    /// <summary>The camera that the rig shows, and its target.</summary>
    string Shown => string.Join(' ',
        Objects.FindAll<RigCamera>().Where(camera => camera.Priority > 0).Select(camera => camera.name + ">" + camera.Follow?.name));

    /// <summary>
    /// A duration of 0 means no time limit: the camera stays until another request replaces it or
    /// something ends it.
    /// </summary>
    static void Ask(string key, float duration = 0, float delay = 0) =>
        EventRegistry<CameraChangeArgs>.Raise("ChangeCamera", new(key, duration, delay));
    static void Look(Transform at, float duration = 0, float delay = 0) =>
        EventRegistry<FollowTargetChangeArgs>.Raise("ChangeFollowTarget", new(at, duration, delay));

    /// <summary>
    /// Waits first and looks afterwards, so `Every(0.9f, 4)` samples at 0.9, 1.8, 2.7 and 3.6
    /// seconds.
    /// </summary>
    string Every(float seconds, int times)
    {
        var seen = "";
        for (; times > 0; times--)
        {
            game.Seconds(seconds);
            seen += Shown + " ";
        }
        return seen.TrimEnd();
    }

    [Fact]
    public void A_camera_is_shown_as_long_as_it_is_wanted()
    {
        Assert.Equal("Near>Unit", Shown);
        // Shown from second 1 to second 3, so the samples at 1.8 and 2.7 see Far, and those at 0.9
        // and 3.6 see Near.
        Ask("Far", duration: 2, delay: 1);
        Assert.Equal("Near>Unit Far>Unit Far>Unit Near>Unit", Every(0.9f, 4));

        // When a request ends that has been replaced, it must not end the next one.
        Ask("Far", duration: 1);
        Ask("Show");
        // An unknown key must leave the current camera alone, and so must ending "Far", which is
        // no longer shown.
        Ask("Nowhere");
        EventRegistry<string>.Raise("EndCamera", "Far");
        // Two seconds outlast the one second that the replaced request for Far had.
        Assert.Equal("Show>Unit", Every(2, 1));
        EventRegistry<string>.Raise("EndCamera", "Show");
        Assert.Equal("Near>Unit", Shown);
        Ask("Far");
        EventRegistry.Raise("ReturnToDefaultCamera");
        Assert.Equal("Near>Unit", Shown);
        EventRegistry.Raise(director, "Alarm");
        Assert.Equal("Far>Unit", Shown);
    }

    [Fact]
    public void The_cameras_follow_what_is_wanted()
    {
        // The chest is followed from second 1 to second 2, so only the sample at 1.8 sees it. Far
        // has no limit and stays throughout.
        Look(chest, duration: 1, delay: 1);
        Ask("Far");
        Assert.Equal("Far>Unit Far>Chest Far>Unit", Every(0.9f, 3));
        Look(chest);
        // The unit is not the requested target at this point, so ending it changes nothing.
        // Returning to the default camera leaves the chest as target too.
        EventRegistry<Transform>.Raise("EndFollowing", unit);
        EventRegistry.Raise("ReturnToDefaultCamera");
        Assert.Equal("Near>Chest", Shown);
        EventRegistry<Transform>.Raise("EndFollowing", chest);
        Assert.Equal("Near>Unit", Shown);
    }

    [Fact]
    public void Cameras_come_and_go_with_their_objects()
    {
        var late = new SceneObject("Late");
        // Kept inactive until the camera field is set, because the component registers its camera
        // on activation. The key it can be asked for by is the object's name, "Late".
        late.SetActive(false);
        var camera = late.AddComponent<RigCamera>();
        var registered = late.AddComponent<EnRegisteredCamera>();
        FieldTable.Find(typeof(EnRegisteredCamera), "camera")!.Set(registered, camera);
        late.SetActive(true);
        Ask("Late");
        Assert.Equal("Late>Unit", Shown);
        // Deactivating the shown camera falls back to the default, and a later request for it is
        // ignored.
        late.SetActive(false);
        Assert.Equal("Near>Unit", Shown);
        Ask("Late");
        Assert.Equal("Near>Unit", Shown);
    }

    [Fact]
    public void An_area_changes_the_view_for_those_inside()
    {
        var place = new SceneObject("Area");
        place.SetActive(false);
        var area = place.AddComponent<EnCameraTriggerArea>();
        Set("changeArgs", new CameraChangeArgs("Far", 0, 0));
        Set("changeFollowTarget", true);
        Set("followArgs", new FollowTargetChangeArgs(chest, 0, 0));
        Set("cameraChangeDelay", 0.5f);
        place.SetActive(true);

        // The exit comes at once, well within the delay of 0.5 seconds, so a full second later
        // nothing has changed.
        area.TriggerEnter2D(null!, null);
        area.TriggerExit2D(null!, null); // ended before it took effect
        Assert.Equal("Near>Unit", Every(1, 1));
        area.TriggerEnter2D(null!, null);
        Assert.Equal("Far>Chest", Every(1, 1));
        Ask("Show", duration: 1); // like the hook
        // When the one second of Show is over, the view returns to the default Near and not to the
        // area's Far. The target is untouched by this and remains the chest.
        Assert.Equal("Show>Chest Near>Chest", Every(0.9f, 2));
        // Switching the area off must end its target as leaving it would, or the camera would go
        // on following the chest.
        place.SetActive(false);
        Assert.Equal("Near>Unit", Shown);

        void Set(string field, object value) => FieldTable.Find(typeof(EnCameraTriggerArea), field)!.Set(area, value);
    }

    [Fact]
    public void A_camera_runs_the_rest_of_its_path_at_its_usual_speed()
    {
        // The whole path takes 2 seconds, which is half a path per second. From 0.5, half a second
        // leads to 0.75; another full second would lead to 1.25, but the ride stops at the end, 1.
        var ride = new SceneObject("Ride").AddComponent<State_En_PlayDollyAndSetFTarget>();
        var camera = cameras.CameraDictionary["Show"];
        foreach (var (field, value) in new (string, object)[] { ("cameraRigWithDollyTarget", camera), ("playDuration", 2f),
            ("playOnEnter", true) })
            FieldTable.Find(typeof(State_En_PlayDollyAndSetFTarget), field)!.Set(ride, value);
        // Set before entering, because the ride goes on from the position it finds and does not
        // start at 0.
        camera.PathPosition = 0.5f;
        ride.CheckoutEnter(director);
        game.Seconds(0.5f);
        Assert.Equal(0.75f, camera.PathPosition, 0.02f);
        game.Seconds(1);
        Assert.Equal(1, camera.PathPosition, 0.02f);
    }
}
