namespace Engine;

/// <summary>Base class for effects that change the mesh of the graphic on their object, whenever it is rebuilt.</summary>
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

    /// <summary>Call this after changing something that <see cref="ModifyMesh"/> depends on.</summary>
    protected void MarkShapeChanged() => graphic?.MarkShapeChanged();
}
