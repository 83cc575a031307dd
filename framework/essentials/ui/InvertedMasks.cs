namespace Norvane;

/// <summary>Draws with a copy of its material that has one stencil value more.</summary>
public abstract class StencilImage(string property, float value) : Image
{
    Material? original, copy;

    protected override Material DrawnMaterial
    {
        get
        {
            if (copy is not null && original == base.DrawnMaterial) return copy;
            original = base.DrawnMaterial;
            copy = Objects.Clone(original);
            copy.SetFloat(property, value);
            return copy;
        }
    }
}

/// <summary>A picture that is not seen itself, but cuts a hole of its shape into those after it that can be cut.</summary>
public class UIInvertMasker() : StencilImage("_StencilOp", 2);

/// <summary>A picture that a <see cref="UIInvertMasker"/> before it cuts.</summary>
public class UIInvertMasked() : StencilImage("_StencilComp", 3);
