namespace Blastrix;

/// <summary>A slot at the bottom of the plinko board. It pays once.</summary>
public class PlinkoPrizeArea : Component
{
    [Authored] Trigger2DFilter _filter;
    [Authored] WorldText _priceText;
    [Authored] ParticleSystem _particle;
    [Authored] SceneObject _coinIcon;
    [Authored] SpriteRenderer _spriteRenderer;
    [RunTime] public Action<PlinkoPrizeArea>? OnPrizeAreaEnter;
    int _count;

    /// <summary>The coins that it pays.</summary>
    public int Count
    {
        get => _count;
        set
        {
            _count = value;
            _priceText.Text = value.FormatNumber(isShort: true, 1);
        }
    }

    public Color Color { set => _spriteRenderer.Color = value; }

    protected override void WhenEnabled() => _filter.Register(OnEntered);
    protected override void WhenDisabled() => _filter.Unregister(OnEntered);

    void OnEntered(Collider collider, IActor? unit)
    {
        _filter.Unregister(OnEntered);
        OnPrizeAreaEnter?.Invoke(this);
        _particle.Play();
        _coinIcon.SetActive(false);
        _priceText.sceneObject.SetActive(false);
    }
}
