namespace Blastrix;

/// <summary>Scrolls the depth scale: its shader reads the depth from the second texture coordinate.</summary>
public class InGameDepthSticks : MeshEffect
{
    [Authored] float _baseOffset;
    float _currentDepth;

    public float CurrentDepth { get => _currentDepth; set => UpdateDepth(value); }
    public float BaseOffset { get => _baseOffset; set => _baseOffset = value; }

    public void UpdateDepth(float depth)
    {
        if (depth.IsApproximately(_currentDepth)) return;
        _currentDepth = depth;
        MarkShapeChanged();
    }

    protected override void ModifyMesh(CanvasMesh mesh)
    {
        foreach (ref var vertex in mesh.Vertices) vertex.Uv2 = new(0, _currentDepth + _baseOffset);
    }
}

/// <summary>Marks the depth display for video recordings. It has no behaviour.</summary>
[Toolkit]
public class ACM_DepthDisplaySizeSetForVideo : ActorBehaviour;
