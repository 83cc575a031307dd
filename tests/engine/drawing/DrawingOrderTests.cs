/*
 * Checks which sprites a camera draws, in which order, and how many draw calls they need. Put
 * creates sprites, Drawing.Collect writes the visible ones into the batcher, and the tests read
 * its vertices or its counts. Sprites are told apart by their X coordinate, so tests that use
 * Drawn give them whole and distinct ones.
 */
namespace Engine.Tests;

public sealed class DrawingOrderTests : IDisposable
{
    readonly HeadlessHost host = new();
    readonly Camera camera = new SceneObject("Camera").AddComponent<Camera>();
    readonly Batcher batcher = new();

    public DrawingOrderTests()
    {
        // From 20 units away the view reaches 20 up and down, so a sprite at X 500 is well
        // outside.
        camera.transform.Position = new(0, 0, -20);
        camera.FieldOfView = 90;
    }

    public void Dispose() => host.Dispose();

    static SpriteRenderer Put(Texture texture, float x = 0, float z = 0)
    {
        var renderer = new SceneObject().AddComponent<SpriteRenderer>();
        renderer.transform.Position = new(x, 0, z);
        renderer.Sprite = new Sprite(texture);
        return renderer;
    }

    /// <summary>Returns the x coordinates of everything drawn, from back to front.</summary>
    int[] Drawn()
    {
        Drawing.Collect(camera, batcher);
        // A sprite has six vertices, so the first of every six stands for one sprite. Rounding up
        // leads from that corner back to the whole X, as long as it lies less than one unit left
        // of the centre.
        var order = batcher.Vertices.ToArray().Where((_, i) => i % 6 == 0)
            .Select(vertex => (int)MathF.Ceiling(vertex.Position.X)).ToArray();
        // Collect adds to the batcher, so it is emptied for the next call.
        batcher.Clear();
        return order;
    }

    /// <summary>
    /// Order -1 puts 5 at the back. Then come 3, which is further away, 4 and 6, equal and so by
    /// age, and 2, which is nearer. Order 5 lifts 1 above them, and the higher layer puts 0 in
    /// front despite its order of 0.
    /// </summary>
    [Fact]
    public void Layer_comes_before_order_before_nearness_before_age()
    {
        var texture = new Texture(10, 10);
        Put(texture, 0).SortingLayer = 1;
        Put(texture, 1).SortingOrder = 5;
        Put(texture, 2, z: -0.01f);
        Put(texture, 3, z: 0.01f);
        Put(texture, 4);
        Put(texture, 5).SortingOrder = -1;
        Put(texture, 6);
        Assert.Equal([5, 3, 4, 6, 2, 1, 0], Drawn());
    }

    [Fact]
    public void Only_what_is_on_and_in_view_and_of_the_cameras_layers_is_drawn()
    {
        var texture = new Texture(10, 10);
        Put(texture, 1);
        Put(texture, 2).enabled = false;
        Put(texture, 3).sceneObject.SetActive(false);
        Put(texture, 4).sceneObject.Layer = 7;
        Put(texture, 500);
        // Clears bit 7 alone, so just the sprite on layer 7 is left out by the mask.
        camera.Layers = ~(1 << 7);
        Assert.Equal([1], Drawn());
    }

    [Fact]
    public void Each_change_of_texture_costs_one_call()
    {
        var textures = Enumerable.Range(0, 20).Select(_ => new Texture(4, 4)).ToArray();
        // Textures alternate from sprite to sprite, but order and texture both follow i % 20.
        // Sorting therefore brings equal textures together, and 20 calls suffice.
        for (var i = 0; i < 5000; i++) Put(textures[i % 20], i % 7 - 3).SortingOrder = i % 20;

        Drawing.Collect(camera, batcher);
        Assert.Equal((20, 5000 * 6), (batcher.DrawCalls, batcher.VertexCount));
    }

    [Fact]
    public void Renderers_with_equal_property_sets_share_a_draw_call()
    {
        var texture = new Texture(4, 4);
        var values = new PropertySet();
        for (var i = 0; i < 6; i++)
        {
            // Integer division gives 0, 0, 0, 1, 1, 1, hence two calls. The same set is changed
            // and passed again, so a renderer must keep the values of that moment; with a shared
            // reference all six would end up equal.
            values.SetFloat("_Heat", i / 3);
            Put(texture).SetProperties(values);
        }
        Drawing.Collect(camera, batcher);
        Assert.Equal(2, batcher.DrawCalls);
    }

    /// <summary>
    /// The shift of 2 moves the body from 1 to 3 and its child from 3 to 5. Bounds stay at 1, since
    /// the shift affects the picture and not the position.
    /// </summary>
    [Fact]
    public void The_picture_stands_where_physics_shows_it()
    {
        var body = Put(new Texture(10, 10), 1);
        var below = Put(new Texture(10, 10), 3);
        below.transform.SetParent(body.transform);
        body.transform.DrawnShift = new() { Matrix = Matrix4x4.CreateTranslation(2, 0, 0) };
        Assert.Equal([3, 5], Drawn());
        Assert.Equal(1, body.Bounds.Center.X);
    }
}
