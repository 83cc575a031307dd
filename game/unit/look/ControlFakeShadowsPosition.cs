namespace Blastrix;

/// <summary>Keeps painted shadows on the same side of their parents, however those turn.</summary>
public class ControlFakeShadowsPosition : Component
{
    [Authored] Transform[] _shadowTransforms = [];
    /// <summary>From the parent, in the world; one for each shadow.</summary>
    [Authored] Vector3[] _offsets = [];

    protected override void WhenLateTicked()
    {
        for (var i = 0; i < _shadowTransforms.Length; i++) _shadowTransforms[i].Position = _shadowTransforms[i].Parent!.Position + _offsets[i];
    }

    /// <summary>Takes the offsets from where the shadows are now.</summary>
    public void SetOffsets() => _offsets = Array.ConvertAll(_shadowTransforms, shadow => shadow.Position - shadow.Parent!.Position);
}
