namespace Norvane;

/// <summary>Base class for images that are drawn with a copy of their material that has one additional stencil property.</summary>
public abstract class StencilImage(string property, float value) : Image
{
    Material? _original, _copy;

    protected override Material DrawnMaterial
    {
        get
        {
            if (_copy is not null && _original == base.DrawnMaterial) return _copy;
            _original = base.DrawnMaterial;
            _copy = Objects.Clone(_original);
            _copy.SetFloat(property, value);
            return _copy;
        }
    }
}

/// <summary>An invisible image that cuts a hole of its shape into all following images that can be cut.</summary>
public class UIInvertMasker() : StencilImage("_StencilOp", 2);

/// <summary>An image that a preceding <see cref="UIInvertMasker"/> cuts.</summary>
public class UIInvertMasked() : StencilImage("_StencilComp", 3);
