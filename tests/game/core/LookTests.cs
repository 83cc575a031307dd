/*
 * Exercises components that change how things look: colours, sizes, sorting orders, materials,
 * meshes and small animations. Each test writes its content as JSON, and Load turns it into an
 * object in the scene. The test then calls the components directly or lets the game run for some
 * frames or seconds, and reads the result from renderers, transforms and assets. Assets are found
 * by name only after Load has brought in the content, so that call comes before the lookups.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class LookTests : Yard
{
    /// <summary>
    /// The two texts are pasted between the brackets of JSON arrays, so they hold bare,
    /// comma-separated elements, and an empty text gives an empty array.
    /// </summary>
    static SceneObject Load(string components, string children = "", params ContentFile[] others)
    {
        Content.Load([ContentFile.FromText("Thing.json",
            $$"""{ "blueprint": { "components": [{{components}}], "children": [{{children}}] } }"""), .. others],
            typeof(Actor).Assembly, typeof(BasePhysicsDataSet).Assembly);
        // The test gets a clone and not the asset itself. Its root is therefore called
        // Thing(Clone), a name that the test of tints relies on.
        return Objects.Clone(Assets.Find<SceneObject>("Thing")!);
    }

    /// <summary>
    /// At one pixel per unit, the width and height in pixels are also the size of the sprite in
    /// world units.
    /// </summary>
    static Sprite Picture(int width, int height) => new(new Texture(width, height, "Picture"), pixelsPerUnit: 1);

    /// <summary>
    /// The place of a child on the curve is its index divided by the number of children, plus speed
    /// times the elapsed time; maxAlpha scales the result. The gap counts too, so arrows 0, 2 and 3
    /// of 4 start at 0, 0.5 and 0.75. With speed 1, after 0.1 s, they show 0.1, 0.6 and 0.85 times
    /// 0.5, or 0.05, 0.3 and 0.425. With speed -1 the first one is at -0.1, where a sprite gets 0
    /// and an image 0.1.
    /// </summary>
    [Theory]
    [InlineData("SpriteRenderer", 1, 0.1f)]
    [InlineData("SpriteRenderer", -1, 0)]    // before the start of the curve
    [InlineData("Image", -1, 0.1f)]          // the way back from its start
    public void Light_runs_along_a_row_of_arrows(string kind, float speed, float first)
    {
        var arrow = $$"""{ "name": "Arrow", "children": [{ "name": "Tip", "rect": [0, 0, 9, 9], "components": ["{{kind}}"] }] }""";
        var row = Load($$"""
            { "type": "SpriteMoveColorAnim", "useImage": {{(kind == "Image" ? "true" : "false")}}, "speed": {{speed}}, "maxAlpha": 0.5,
              "animationCurve": [[0, 0], [1, 1, "Linear"]] }
            """, $$"""{{arrow}}, { "name": "Gap" }, {{arrow}}, {{arrow}}""");
        game.Frames(1);
        game.Seconds(0.1f);
        Assert.Equal([first / 2, (0.5f + speed * 0.1f) / 2, (0.75f + speed * 0.1f) / 2],
            row.transform.Children.Where(child => child.ChildCount > 0).Select(AlphaOf), (a, b) => MathF.Abs(a - b) < 0.01f);

        // A tip has one kind of renderer, so if there is no SpriteRenderer, the alpha has to come
        // from the Image.
        static float AlphaOf(Transform shown) =>
            shown.GetComponentInChildren<SpriteRenderer>()?.Color.A ?? shown.GetComponentInChildren<Image>()!.Alpha;
    }

    /// <summary>
    /// The root and its inactive child are both static, which makes the count 2 before and after
    /// the move. The teleport has to reach its place without leaving either of them movable.
    /// </summary>
    [Fact]
    public void A_static_object_can_be_teleported_and_stays_static()
    {
        var thing = Load("\"MakeStaticOnEnable\"", """{ "name": "Part", "active": false }""");
        var parts = thing.GetComponentsInChildren<Transform>(includeInactive: true);
        Assert.All(parts, part => Assert.True(part.sceneObject.IsStatic));
        thing.GetComponent<MakeStaticOnEnable>()!.Teleport(new(3, 4, 0));
        Assert.Equal((2, new Vector3(3, 4, 0)), (parts.Count(part => part.sceneObject.IsStatic), thing.transform.Position));
    }

    [Fact]
    public void Particles_sprites_and_animators_follow_what_they_belong_to()
    {
        var thing = Load("\"Animator\", \"Toggle\", \"ToggleAnimator\", \"ModifyChildSpriteRendererOrders\"", """
            { "name": "Haze", "components": [{ "type": "ParticleSystem", "playsWhenEnabled": false }, { "type": "DistortionStrengthByScale", "targetScale": 0.5, "power": 2 }] },
            { "name": "Sign", "components": ["SpriteRenderer", { "type": "SetSpriteSize", "spriteRenderer": "." }] }
            """);
        // The object has a scale of 1, so the strength is 1 / 0.5 to the power of 2, which is 4.
        Assert.Equal(4, thing.GetComponentInChildren<ParticleSystem>()!.Custom);

        var (sign, size) = (thing.GetComponentInChildren<SpriteRenderer>()!, thing.GetComponentInChildren<SetSpriteSize>()!);
        sign.Sprite = Picture(4, 2);
        // A vector sets both sides, and the sprite of 4 by 2 becomes 3 by 3. The single number
        // further down sets the width alone, and the height of 3 stays.
        size.SetSpriteWorldSize(new Vector2(3, 3), isWorldSize: true);
        Assert.Equal(new(3, 3, 0), sign.Bounds.Size);
        size.SetSpriteWorldSize(6, isWorldSize: true);
        Assert.Equal(new(6, 3, 0), sign.Bounds.Size);

        var orders = thing.GetComponent<ModifyChildSpriteRendererOrders>()!;
        // Both orders start at 0. The first call leaves the particles out and the second includes
        // them, so the sprite ends at -5 + 2 = -3 and the particles at 2.
        orders.IncreaseAllChildSpriteRendererOrders(-5, includeParticleSystems: false);
        orders.IncreaseAllChildSpriteRendererOrders(2, includeParticleSystems: true);
        Assert.Equal((-3, 2), (sign.SortingOrder, thing.GetComponentInChildren<ParticleSystem>()!.SortingOrder));

        var (toggle, animator) = (thing.GetComponent<Toggle>()!, thing.GetComponent<Animator>()!);
        toggle.IsOn = true;
        Assert.True(animator.GetBool("Toggled"));
        // While the object is inactive, the animator keeps its old value. Activation has to pass
        // on the present state of the toggle, or the animator would go on showing one that has
        // been switched off.
        thing.SetActive(false);
        toggle.IsOn = false;
        Assert.True(animator.GetBool("Toggled"));
        thing.SetActive(true);
        Assert.False(animator.GetBool("Toggled"));
    }

    /// <summary>
    /// The shallow search colours the direct child alone. The deep one also takes in the sprite of
    /// the object itself and the inactive grandchild, which is why the check looks through inactive
    /// objects too.
    /// </summary>
    [Theory]
    [InlineData(false, "Child")]
    [InlineData(true, "Thing(Clone) Child Grandchild")]
    public void A_tint_reaches_as_deep_as_it_should(bool isDeep, string tinted)
    {
        var thing =
            Load($$"""{ "type": "ChildSpriteRendererColorSetter", "makeDeepSearch": {{(isDeep ? "true" : "false")}} }, "SpriteRenderer" """,
                """{ "name": "Child", "components": ["SpriteRenderer"], "children": [{ "name": "Grandchild", "active": false, "components": ["SpriteRenderer"] }] }""");
        thing.GetComponent<ChildSpriteRendererColorSetter>()!.SetChildrenColor(Color.Black);
        Assert.Equal(tinted, string.Join(' ', thing.GetComponentsInChildren<SpriteRenderer>(true)
            .Where(sprite => sprite.Color == Color.Black).Select(sprite => sprite.name)));
    }

    [Fact]
    public void A_group_of_sprites_fades_together()
    {
        var thing = Load("""{ "type": "SpriteAlphaGroup", "SpriteRenderers": ["Child"], "Alpha": 0.5, "Multiplier": 0.5 }, { "type": "ClipPlayer", "clips": { "Still": "Still" } }""",
            """{ "name": "Child", "components": ["SpriteRenderer"] }""",
            ContentFile.FromText("Still.json",
                """{ "type": "AnimationClip", "mode": "Loop", "tracks": { "SpriteAlphaGroup.Alpha": [[0, 0.5], [1, 0.5]] } }"""));
        var (group, sprite) = (thing.GetComponent<SpriteAlphaGroup>()!, thing.GetComponentInChildren<SpriteRenderer>()!);
        game.Frames(2);
        // Alpha and multiplier are multiplied: 0.5 * 0.5 = 0.25.
        Assert.Equal(0.25f, sprite.Color.A);
        group.Multiplier = 1;
        game.Frames(2);
        Assert.Equal(0.25f, sprite.Color.A); // waits for a new alpha, or for a clip
        // The clip holds Alpha at 0.5, the value it already has, so a running clip is enough to
        // bring in the new multiplier, even without a change of alpha: 0.5 * 1 = 0.5.
        thing.GetComponent<ClipPlayer>()!.Play("Still");
        game.Frames(2);
        Assert.Equal(0.5f, sprite.Color.A);
    }

    /// <summary>
    /// Copies are kept per source material, so a return names both the source and the copy. The
    /// next request for that source then gets the returned copy and not a third one.
    /// </summary>
    [Fact]
    public void Copies_of_materials_are_lent_and_taken_back()
    {
        var pool = Load("""{ "type": "BrixMaterialPool", "initializeASAP": true }""").GetComponent<BrixMaterialPool>()!;
        Material shared = new(Shader.Plain, "Ore"), foreign = new(Shader.Plain, "Foreign");
        var (first, second) = (pool.GetPooledMaterial(shared), pool.GetPooledMaterial(shared));
        Assert.Equal(3, new[] { shared, first, second }.Distinct().Count());
        pool.ReturnPooledMaterial(shared, first);
        Assert.Same(first, pool.GetPooledMaterial(shared));

        // The pool has not lent this material, and returning it destroys it.
        pool.ReturnPooledMaterial(foreign, foreign);
        game.Frames(1);
        Assert.False(foreign.IsAlive());
        // The pool owns its copies. Both are lent out at this point and still go with it, while
        // the shared material they were made from stays alive.
        Objects.Destroy(pool.sceneObject);
        game.Frames(2);
        Assert.True((shared.IsAlive(), first.IsAlive(), second.IsAlive()) is (true, false, false));
    }

    /// <summary>
    /// The icon first moves 30 to the side and sets off for the target after the delay of 0.5 s.
    /// The target is a function that is asked again after the start, so the icon lands at (300, 0,
    /// 0) although (100, 200, 0) was given when it was launched. The arrival lies between 0.45 +
    /// 1.5 = 1.95 s and 2.05 s.
    /// </summary>
    [Fact]
    public void An_icon_flies_to_where_its_target_is_and_goes_back_to_its_pool()
    {
        ExpectError("The counter is gone");
        var pools = new SceneObject("Pools").AddComponent<PMDefaultHandledSceneObjectPool>();
        // The object made here is not used. The call is needed for the content, without which Icon
        // could not be found below.
        Load("\"EmptyState\"", "", ContentFile.FromText("Icon.json", """
            { "blueprint": { "rect": [0, 0, 90, 90], "components": ["GOPoolMember", "Image", { "type": "SpinContainerFlying", "moveDelayRange": [0.5, 0.5], "firstMoveOffsetMin": [30, 0], "firstMoveOffsetMax": [30, 0] }] } }
            """));
        var icon = pools.Retrieve(Assets.Find<SceneObject>("Icon")!)!.GetComponent<SpinContainerFlying>()!;
        var target = new Vector3(100, 200, 0);
        SceneObject? arrived = null;
        icon.Move(() => target, Picture(4, 4), reached =>
        {
            arrived = reached;
            // An error in the callback has to end up in the log and must not keep the icon from
            // being put away: it still becomes inactive.
            throw new InvalidOperationException("The counter is gone.");
        });
        game.Seconds(0.45f);
        Assert.InRange(icon.transform.LocalPosition.X, 25, 30);
        target = new(300, 0, 0);
        game.Seconds(1.5f);
        Assert.Null(arrived);
        game.Seconds(0.1f);
        Assert.Same(icon.sceneObject, arrived);
        Assert.Equal((target, false), (icon.transform.LocalPosition, icon.sceneObject.ActiveSelf));
        // Once the icon is back in its pool, no animation may go on changing it, as the pool can
        // hand out the same object again.
        var scale = icon.transform.LocalScale;
        game.Seconds(0.5f);
        Assert.Equal(scale, icon.transform.LocalScale);
    }

    [Fact]
    public void Pictures_and_texts_become_meshes()
    {
        var thing = Load("\"GenerateFromSprite\", \"GenerateFromTextMesh\"",
            """{ "name": "Sign", "components": [{ "type": "WorldText", "text": "Go" }] }""");
        var material = new Material(Shader.Plain, "Glass");
        var sprite = thing.GetComponent<GenerateFromSprite>()!.GenerateRenderedSceneObjectFromSprite(Picture(4, 2), material);
        var mesh = sprite.GetComponent<MeshRenderer>()!;
        // A sprite becomes a single quad, with 4 vertices and 2 * 3 = 6 indices. It is as large as
        // the sprite and named after the texture.
        Assert.Equal(("Picture", material, 4, 6, new Vector3(4, 2, 0)),
            (sprite.name, mesh.SharedMaterial, mesh.Mesh!.Vertices.Count, mesh.Mesh.Triangles.Count, mesh.Bounds.Size));

        var sign = thing.GetComponentInChildren<WorldText>()!;
        var text = thing.GetComponent<GenerateFromTextMesh>()!.GenerateRenderedSceneObjectFromTextMesh(sign, material)
            .GetComponent<MeshRenderer>()!;
        Assert.True(text is { name: "Sign", IsActiveAndEnabled: true, HasProperties: true });
        // Two letters take at least one quad each, so 2 * 6 = 12 indices. The mesh may be wider
        // than the sign by 0.1 at most.
        Assert.True(text.Mesh!.Triangles.Count >= 12 && text.Bounds.Size.X <= sign.Bounds.Size.X + 0.1f);
    }

    [Fact]
    public void Ropes_and_their_colours_can_be_written_down()
    {
        // These assets refer to each other by name: Rope to RopeLook, RopeLook to RopeMaterials,
        // and RopeMaterials to the materials in the list. The checks follow that chain from its
        // start to the material.
        Load("""{ "type": "RopeConnectionController", "initializeASAP": true, "Configuration": "Rope" }, "RopePin" """, "",
            ContentFile.FromText("stuff.json", """{ "list": "Material", "assets": ["RedRope", "BlueRope"] }"""),
            ContentFile.FromText("RopeMaterials.json",
                """{ "type": "BasicColorMaterialDictionaryData", "SerializedData": { "Red": "RedRope", "DarkBlue": "BlueRope" } }"""),
            ContentFile.FromText("Tints.json", """{ "type": "BasicColorDictionaryData", "SerializedData": { "WarmYellow": "#ffcf3f" } }"""),
            ContentFile.FromText("RopeLook.json", """{ "type": "RopeVisualConfigurationAsset", "materialRendererSetup": { "HasDictionary": true, "MaterialDictionary": "RopeMaterials" } }"""),
            ContentFile.FromText("Rope.json",
                """{ "type": "RopeConfiguration", "TearResistance": 50, "visualConfiguration": "RopeLook" }"""));
        var rope = Assets.Find<RopeConfiguration>("Rope")!;
        Assert.Same(rope, RopeConnectionController.Instance!.Configuration);
        // The JSON says nothing about the length, so 5 is the default.
        Assert.Equal((50, 5), (rope.TearResistance, rope.DefaultSingleRopeLength));
        Assert.Equal("BlueRope", rope.visualConfiguration!.materialRendererSetup.MaterialDictionary!.Data[BasicColor.DarkBlue].name);
        Assert.Equal(new Color32(0xff, 0xcf, 0x3f), (Color32)Assets.Find<BasicColorDictionaryData>("Tints")!.Data[BasicColor.WarmYellow]);
    }

    [Fact]
    public void Particles_grow_with_their_box_and_an_image_shows_a_part_of_its_sprite()
    {
        var thing = Load("", """
            { "name": "Box", "rect": [0, 0, 100, 50], "components": ["UIParticleResizer"], "children": [
                { "name": "Sparks", "scale": [2, 2, 2], "rect": [0, 0, 9, 9], "components": ["ParticleSystem", "CanvasParticles"] }] },
            { "name": "Slice", "rect": [0, 0, 9, 9], "components": [{ "type": "ImageWithUVSet", "minUV": [0.25, 0], "maxUV": [0.5, 1] }] }
            """);
        var box = thing.GetComponentInChildren<UIParticleResizer>()!;
        // The later size is measured against what this call takes down, so it has to come before
        // the box is resized. Enabling the box again applies the change. The box is then 3 times
        // as wide and 2 times as high, and the smaller factor counts: the scale goes from 2 to 2 *
        // 2 = 4.
        box.FillParticleSystemDataList();
        ((RectTransform)box.transform).Size = new(300, 100);
        box.sceneObject.SetActive(false);
        box.sceneObject.SetActive(true);
        Assert.Equal(new(4), box.transform.Find("Sparks")!.LocalScale);
        // The window consists of a corner and a size, so its width is 0.5 - 0.25 = 0.25.
        Assert.Equal(new Rect(0.25f, 0, 0.25f, 1), thing.GetComponentInChildren<ImageWithUVSet>()!.Window);
    }

    [Fact]
    public void Fog_opens_from_its_point_and_can_open_again_after_being_hidden()
    {
        var thing = Load("""{ "type": "UpgradeFog", "container": "Fog", "orgMaterial": "Mist", "testPoint": "Hole" }""",
            """{ "name": "Fog", "components": ["SpriteRenderer"] }, { "name": "Hole", "position": [3, 2] }""",
            ContentFile.FromText("Mist.json", """{ "type": "Material" }"""));
        var (fog, veil) = (thing.GetComponent<UpgradeFog>()!, thing.transform.Find("Fog")!.GetComponent<SpriteRenderer>()!);
        fog.DisappearFog();
        game.Seconds(0.5f);
        // Hiding the object halfway cuts the opening short, and the fog has to stay away when the
        // object is shown again.
        thing.SetActive(false);
        thing.SetActive(true);
        Assert.False(veil.IsActiveAndEnabled);

        // The second opening starts from the beginning: after 0.5 s the mask has a size of 0.5,
        // with nothing added from the first run.
        fog.DisappearFog();
        game.Seconds(0.5f);
        Assert.Equal(0.5f, veil.SharedMaterial!.GetFloat("_MaskSize"), 0.05f);
        // The mask sits at the x of the hole, 3. The renderer has a copy of the material, so the
        // asset itself keeps its size of 0.
        Assert.Equal((3f, 0f),
            (veil.SharedMaterial.GetVector(PropertyId.Of("_MaskPosition")).X, Assets.Find<Material>("Mist")!.GetFloat("_MaskSize")));
        game.Seconds(0.6f);
        Assert.False(veil.IsActiveAndEnabled);
    }
}
