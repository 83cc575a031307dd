namespace Engine.Tests;

public class CanvasParticlesTests : IDisposable
{
    readonly HeadlessHost game = new();

    public void Dispose() => game.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Particles_are_drawn_in_scaled_canvas_units_until_they_die(bool staysInWorld)
    {
        var system = Ui.Add<ParticleSystem>(Ui.Canvas().transform, "Sparks", 300, 0, 100, 100);
        (system.StaysInWorld, system.Size, system.Speed, system.Shape.Angle, system.Shape.Spread) = (staysInWorld, 40, 200, 0, 0);
        var graphic = system.sceneObject.AddComponent<CanvasParticles>();
        graphic.Scale = 2;

        system.Emit(1);
        game.Seconds(0.5f);
        graphic.Prepare(1, default);
        var xs = graphic.Vertices.ToArray().Select(vertex => vertex.Position.X - Screen.Center.X).ToArray();
        Assert.Equal(80, xs.Max() - xs.Min(), 0.1f);
        Assert.Equal(300 + 200, (xs.Max() + xs.Min()) / 2, 10f);

        game.Seconds(1);
        graphic.Prepare(1, default);
        Assert.True(graphic.Vertices.IsEmpty);
    }

    [Fact]
    public void A_graphic_scaled_to_nothing_takes_no_presses()
    {
        var canvas = Ui.Canvas().transform;
        var clicks = 0;
        Ui.Button(canvas, "Below", 0, 0).Clicked += () => clicks++;
        Ui.Button(canvas, "Shrunk", 600, 600).transform.LocalScale = default;
        game.Play("click Below");
        Assert.Equal(1, clicks);
    }
}
