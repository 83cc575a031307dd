namespace Engine;

/// <summary>
/// Draws the particle system on its object in the canvas instead of the world. It is sorted, masked and faded like other graphics, with
/// sizes and speeds in canvas units.
/// </summary>
/// <remarks>A graphic has only one texture, so an effect with several sprites needs a child system for each of them.</remarks>
public sealed class CanvasParticles : Graphic, IChecked
{
    [Authored] float _scale = 1;

    /// <summary>A factor for the system's sizes, speeds and distances.</summary>
    public float Scale
    {
        get => _scale;
        set
        {
            _scale = value;
            MarkShapeChanged();
        }
    }

    public ParticleSystem System => field ??= GetComponent<ParticleSystem>()!;

    protected internal override Texture? DrawnTexture => System.Sprites is [var sprite, ..] ? sprite.Texture : null;

    protected internal override void WhenCreated()
    {
        TakesPresses = false;
        System.ShownBy = this;
    }

    protected internal override void WhenDestroyed() => System.ShownBy = null;

    /// <summary>Plays this system and its child systems from the start, even if they are still emitting.</summary>
    public void Play()
    {
        System.Stop();
        System.Play();
    }

    public void Stop(bool clear = false) => System.Stop(clear: clear);

    protected override void Paint(CanvasMesh mesh) => System.Paint(mesh, _scale, Color);

    IEnumerable<string> IChecked.Faults()
    {
        if (GetComponent<ParticleSystem>() is not { } system) yield return "CanvasParticles needs a ParticleSystem on the same object.";
        else if (system.Sprites.Count > 1) yield return "Particles in a canvas have one sprite. Add a child system for each further one.";
    }
}
