namespace Blastrix;

/// <summary>Tints all sprites below an object.</summary>
[Toolkit]
public class ChildSpriteRendererColorSetter : Component
{
    [Authored] Color _setColor = Color.White;
    /// <summary>If true, includes the object itself and all descendants; otherwise only direct children.</summary>
    [Authored] bool _makeDeepSearch;
    readonly List<SpriteRenderer> _spriteRenderers = [];

    protected override void WhenCreated() => FillSpriteRenderers();

    public void FillSpriteRenderers()
    {
        _spriteRenderers.Clear();
        if (_makeDeepSearch)
        {
            sceneObject.GetComponentsInChildren(_spriteRenderers, includeInactive: true);
            return;
        }
        foreach (var child in transform.Children)
            if (child.TryGetComponent<SpriteRenderer>(out var sprite)) _spriteRenderers.Add(sprite);
    }

    public void SetChildrenColor(Color color)
    {
        _setColor = color;
        SetChildrenColor();
    }

    public void SetChildrenColor()
    {
        foreach (var sprite in _spriteRenderers)
            if (sprite.IsAlive()) sprite.Color = _setColor;
    }
}
