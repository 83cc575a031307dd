namespace Engine;

/// <summary>Changes the mesh of the graphic on its object, each time that mesh is rebuilt while the effect is enabled.</summary>
public abstract class MeshEffect : Component
{
    Graphic? graphic;

    protected internal override void WhenEnabled()
    {
        graphic = GetComponent<Graphic>();
        if (graphic is not null) (graphic.effects ??= []).Add(this);
        MarkShapeChanged();
    }

    protected internal override void WhenDisabled()
    {
        graphic?.effects!.Remove(this);
        MarkShapeChanged();
        graphic = null;
    }

    protected internal abstract void ModifyMesh(CanvasMesh mesh);

    /// <summary>Call it after a change that <see cref="ModifyMesh"/> depends on.</summary>
    protected void MarkShapeChanged() => graphic?.MarkShapeChanged();
}
