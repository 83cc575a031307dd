namespace Blastrix;

/// <summary>Keeps drawn shadows on the same side of their parents when the parents rotate.</summary>
public class ControlFakeShadowsPosition : Component
{
    [Authored] Transform[] _shadowTransforms = [];
    /// <summary>Relative to the parent, in world space; one for each shadow.</summary>
    [Authored] Vector3[] _offsets = [];

    protected override void WhenLateTicked()
    {
        for (var i = 0; i < _shadowTransforms.Length; i++)
            _shadowTransforms[i].Position = _shadowTransforms[i].Parent!.Position + _offsets[i];
    }

    /// <summary>Sets the offsets from the current positions of the shadows.</summary>
    public void SetOffsets() => _offsets = Array.ConvertAll(_shadowTransforms, shadow => shadow.Position - shadow.Parent!.Position);
}
