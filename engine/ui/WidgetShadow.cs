namespace Engine;

/// <summary>Draws a tinted copy of the graphic on the same object behind it.</summary>
public sealed class WidgetShadow : MeshEffect
{
    [Authored] Color _color = Color.Black.WithAlpha(0.5f);
    [Authored] Vector2 _effectDistance = new(0, -12);

    /// <summary>The offset in the graphic's local space.</summary>
    public Vector2 EffectDistance
    {
        get => _effectDistance;
        set
        {
            if (_effectDistance == value) return;
            _effectDistance = value;
            MarkShapeChanged();
        }
    }

    // Later triangles are drawn on top, so use the copy as the graphic and the original as the shadow.
    protected internal override void ModifyMesh(CanvasMesh mesh)
    {
        var (vertices, indices) = (mesh.VertexCount, mesh.IndexCount);
        for (var i = 0; i < vertices; i++)
        {
            var vertex = mesh.Vertices[i];
            var copy = mesh.AddVertex(vertex.Position, vertex.Uv, vertex.Color);
            mesh.Vertices[copy] = vertex;
            mesh.Vertices[i] =
                vertex with { Position = vertex.Position + _effectDistance, Color = _color.WithAlpha(_color.A * vertex.Color.A / 255) };
        }
        for (var i = 0; i < indices; i += 3)
            mesh.AddTriangle(mesh.Triangles[i] + vertices, mesh.Triangles[i + 1] + vertices, mesh.Triangles[i + 2] + vertices);
    }
}
