namespace Blastrix;

/// <summary>Says over the wreck of the player's unit what has broken it, until the run's screen goes.</summary>
public class State_WreckLine : AttributeHandleOwnerState
{
    [Authored] SceneObject _line;
    [Authored] Label _text;
    [Authored] Image _face;
    /// <summary>The face of a wreck that nobody is to blame for.</summary>
    [Authored] Sprite _wreck;

    protected override bool RegisterModificationApplied => true;
    protected override bool RegisterValueChange => false;

    protected override void OnEnter()
    {
        base.OnEnter();
        _line.SetActive(false);
    }

    protected override void OnModificationApplied(AttributeModificationArgs args, AttributeChange change)
    {
        if (!change.IsLethal) return;
        var culprit = DS_Culprit.Of(args);
        _text.Text = culprit is null ? "Wrecked!" : $"Wrecked by {culprit.Who}";
        _face.Sprite = culprit?.Face ?? _wreck;
        _line.SetActive(true);
    }
}
