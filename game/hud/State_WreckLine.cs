namespace Blastrix;

/// <summary>Shows above the wreck of the unit what has destroyed it, until the HUD is closed.</summary>
public class State_WreckLine : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IAttributeModificationHandler> _health = new();
    [Authored] SceneObject _line;
    [Authored] Label _text;
    [Authored] Image _face;
    /// <summary>The icon of a wreck without a culprit.</summary>
    [Authored] Sprite _wreck;

    protected override void OnEnter()
    {
        base.OnEnter();
        _line.SetActive(false);
        // Only hits: when the maximum changes, the health is briefly taken back, often down to 0.
        var health = _health.Required;
        health.onModificationApplied += OnHit;
        UntilExit(() => health.onModificationApplied -= OnHit);
    }

    void OnHit(AttributeModificationArgs args, AttributeChange change)
    {
        if (!change.IsLethal) return;
        var culprit = DS_Culprit.Of(args);
        _text.Text = culprit is null ? "Wrecked!" : $"Wrecked by {culprit.Who}";
        _face.Sprite = culprit?.Face ?? _wreck;
        _line.SetActive(true);
    }
}
