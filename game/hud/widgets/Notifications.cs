namespace Blastrix;

/// <summary>Opens its panel when the player finds an ore for the first time.</summary>
public class ACM_NewMineToggleControl : ActorBehaviour
{
    [Authored] EventField<ItemKeyProvider> _event = new();
    /// <summary>Currencies, for which no notice is shown.</summary>
    [Authored] ItemRepresentationList _money;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _event.Register(Actor, Show);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _event.Unregister(Actor, Show);
    }

    void Show(EventArgs args, ItemKeyProvider item)
    {
        if (_money.KeyDictionary.ContainsKey(item.Key)) return;
        Actor.GetDataSet<IVar<ItemKeyProvider>>().Value = item;
        ToggleableRequestProvider.OpenToggleable(Actor.ActorID);
    }
}

/// <summary>Opens its panel with the text passed by an event.</summary>
public class ACM_TextNotification : ActorBehaviour
{
    [Authored] EventField<string> _textNotificationEvent = new();
    [Authored] Label[] _texts = [];

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _textNotificationEvent.Register(Actor, Show);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _textNotificationEvent.Unregister(Actor, Show);
    }

    void Show(EventArgs args, string text)
    {
        // Close the notice before changing its text, so that it appears again and stays for its full time.
        if (_texts.Any(label => label.Text != text)) ToggleableRequestProvider.CloseToggleable(Actor.ActorID, immediate: true);
        foreach (var label in _texts) label.Text = text;
        ToggleableRequestProvider.OpenToggleable(Actor.ActorID);
    }
}

/// <summary>Opens its panel when a blast has hit something that bombs cannot break.</summary>
public class ACM_HoldNotification : ActorBehaviour
{
    /// <summary>
    /// The notice is only repeated if the player has not hit such an object for this time. In a fight, every blast hits the floor.
    /// </summary>
    const float SecondsBeforeRepeat = 20, SecondsToRead = 3.5f;

    [Authored] EventField<HoldNotice> _blastHeld = new();
    [Authored] Label _what, _advice;
    [Authored] Image _icon;
    [Authored] RectTransform _sheet;
    [Authored] GenericKey _aliveBossKey;
    /// <summary>Fades out the sheet while something else is shown in its place. Only the time for which it can be read counts.</summary>
    [Authored] CanvasGroup _visibility;
    /// <summary>
    /// The height of the sheet, and the one that it has while a boss's health bar or the first lesson is shown in its place.
    /// </summary>
    [Authored] float _height, _heightBelowBossBar;
    HoldNotice? _last;
    float _repeatFrom, _secondsLeft;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _last = null;
        _blastHeld.Register(Actor, Show);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _blastHeld.Unregister(Actor, Show);
    }

    void Show(EventArgs args, HoldNotice notice)
    {
        var isKnown = notice == _last && Clock.Now < _repeatFrom;
        (_last, _repeatFrom) = (notice, Clock.Now + SecondsBeforeRepeat);
        if (isKnown) return;
        (_what.Text, _advice.Text, _icon.Sprite) = (notice.What, notice.Advice, notice.Icon);
        _secondsLeft = SecondsToRead;
        ToggleableRequestProvider.OpenToggleable(Actor.ActorID);
        Place();
    }

    protected override void WhenLateTicked()
    {
        if (_secondsLeft <= 0) return;
        Place();
        if (_visibility.Alpha == 1) _secondsLeft -= Clock.Delta;
        if (_secondsLeft <= 0) ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
    }

    // A boss can appear after the notice.
    void Place()
    {
        var isPlaceTaken = ActorUtility.GetOrCreateActorGroupList(_aliveBossKey.ID).Count > 0
            || GlobalDataSets.GetDataSet<DS_TutorialPersistent>().InitialStage < InitialTutorialStage.SellAll;
        _sheet.AnchoredPosition = _sheet.AnchoredPosition with { Y = isPlaceTaken ? _heightBelowBossBar : _height };
    }
}
