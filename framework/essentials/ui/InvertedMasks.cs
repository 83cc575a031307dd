namespace Norvane;

/// <summary>Base class for images whose own copy of their material has one additional stencil property.</summary>
public abstract class StencilImage(string property, float value) : Image
{
    protected override void WhenCreated()
    {
        base.WhenCreated();
        Material.SetFloat(property, value);
    }
}

/// <summary>An invisible image that cuts a hole of its shape into all following images that can be cut.</summary>
[Toolkit]
public class UIInvertMasker() : StencilImage("_StencilOp", 2);

/// <summary>An image that a preceding <see cref="UIInvertMasker"/> cuts.</summary>
[Toolkit]
public class UIInvertMasked() : StencilImage("_StencilComp", 3);
