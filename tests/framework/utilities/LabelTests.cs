/*
 * Checks text labels, the sizing of images and sprites, and the transfer of skinned meshes between
 * figures. The constructor puts a Label and a TarvosText on one object for each test, and the text
 * tests watch how the two keep in step. The other tests build their own objects and compare
 * computed sizes or bones.
 */
namespace Norvane.Tests;

public class LabelTests : GameTest
{
    readonly Label label;
    readonly TarvosText text;

    public LabelTests()
    {
        var sceneObject = new SceneObject("label");
        sceneObject.AddComponent<RectTransform>();
        label = sceneObject.AddComponent<Label>();
        label.FontStyle = FontStyle.Bold | FontStyle.Italic;
        text = sceneObject.AddComponent<TarvosText>();
    }

    [Fact]
    public void A_change_of_text_is_told_once_and_written_always()
    {
        var told = new List<string>();
        text.onTextChanged += (_, old, now) => told.Add($"{old ?? "none"}>{now}");
        text.Text = "";
        text.Text = "gold";
        // Writing to the label directly raises no event, and text was last given gold; assigning
        // gold again must still restore the label, without telling anyone.
        label.Text = "other";
        text.Text = "gold";
        Assert.Equal(["none>", ">gold"], told);
        Assert.Equal("gold", label.Text);
    }

    [Theory]
    [InlineData(true, FontStyle.Italic)]
    [InlineData(false, FontStyle.Bold | FontStyle.Italic)]
    public void A_language_may_forbid_bold_type(bool forbids, FontStyle style)
    {
        label.Text = "written";
        // The frame after this lets the components act on the new language: the label's text
        // reaches text, and Bold is taken out while Italic stays.
        SingletonInstance<ILocalizationSingleton>.Instance = new Language(forbids);
        game.Frames();
        Assert.Equal(("written", style), (text.Text, label.FontStyle));
    }

    record Language(bool ForbidBoldText) : ILocalizationSingleton
    {
        public string ActiveLanguage => "";
        public bool IsMultiLanguageEnabled => false;
        public string GetTranslation(string text, params object[] arguments) => text;
    }

    [Fact]
    public void An_image_fills_its_parent_in_its_own_shape()
    {
        var parent = new SceneObject("parent").AddComponent<RectTransform>();
        parent.SetSize(0, 500);
        parent.SetSize(1, 400);
        var image = new SceneObject("image", parent).AddComponent<RectTransform>().sceneObject.AddComponent<Image>();
        image.Sprite = new Sprite(new Texture(200, 100));
        // Ten percent off 500 by 400 leaves 450 by 360; at 2:1 the width decides, giving 450 by
        // 225.
        Assert.Equal(new(450, 225), image.SizeToParent(0.1f));
        // Turned by 90 degrees, the image's width runs along the parent's height of 400, so 400 by
        // 200 fits.
        image.transform.Angle = 90;
        Assert.Equal(new(400, 200), image.SizeToParent());
    }

    [Fact]
    public void A_sprite_is_scaled_to_a_size()
    {
        var renderer = new SceneObject("sprite").AddComponent<SpriteRenderer>();
        // Without a sprite there is nothing to measure, so the scale must stay at one.
        renderer.SetSizeConsideringSprite(3, isWorldSize: true);
        Assert.Equal(Vector3.One, renderer.transform.LocalScale);
        renderer.Sprite = new Sprite(new Texture(200, 100));
        renderer.SetSizeConsideringSprite(3, isWorldSize: true);
        Assert.Equal(new(1.5f, 1.5f, 1), renderer.transform.LocalScale);
    }

    [Fact]
    public void Parts_of_a_figure_find_their_bones_on_another()
    {
        // Announced first, because the last call below has no root and logs this error before it
        // returns null.
        ExpectError("Root object is not set");
        var model = new SceneObject("model");
        var part = new SceneObject("hat", model.transform).AddComponent<SkinnedMeshRenderer>();
        part.Sprite = new Sprite(new Texture(100, 100));
        part.Bones = [new SceneObject("tail", model.transform).transform, new SceneObject("head", model.transform).transform];

        var rig = new SceneObject("rig");
        var head = new SceneObject("head", rig.transform).transform;
        head.Position = new(3, 4, 0);
        var clone = Assert.Single(SkinnedMeshUtility.CreateSkinnedMeshFromMeshObject(model, rig.transform, rig))!;
        var worn = clone.GetComponent<SkinnedMeshRenderer>()!;
        // Bones are matched by name and keep their places in the array: the rig has no tail, so
        // null stands there.
        Assert.Equal([null, head], worn.Bones);
        Assert.Equal(rig, clone.transform.Parent!.sceneObject);
        Assert.Equal(head.Position, worn.Bounds.Center);

        Assert.Null(SkinnedMeshUtility.ProcessSkinnedMesh(part, null, rig));
    }
}
