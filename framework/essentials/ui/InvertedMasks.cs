namespace Norvane;

/// <summary>Draws with a copy of its material that has one stencil value more.</summary>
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

/// <summary>A picture that is not seen itself, but cuts a hole of its shape into those after it that can be cut.</summary>
public class UIInvertMasker() : StencilImage("_StencilOp", 2);

/// <summary>A picture that a <see cref="UIInvertMasker"/> before it cuts.</summary>
public class UIInvertMasked() : StencilImage("_StencilComp", 3);
