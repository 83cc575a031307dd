namespace Engine;

/// <summary>Base class for effects that change the mesh of the graphic on their object, whenever it is rebuilt.</summary>
public abstract class MeshEffect : Component
{
    Graphic? _graphic;

    protected internal override void WhenEnabled()
    {
        _graphic = GetComponent<Graphic>();
        if (_graphic is not null) (_graphic.effects ??= []).Add(this);
        MarkShapeChanged();
    }

    protected internal override void WhenDisabled()
    {
        _graphic?.effects!.Remove(this);
        MarkShapeChanged();
        _graphic = null;
    }

    protected internal abstract void ModifyMesh(CanvasMesh mesh);

    /// <summary>Call this after changing something that <see cref="ModifyMesh"/> depends on.</summary>
    protected void MarkShapeChanged() => _graphic?.MarkShapeChanged();
}
