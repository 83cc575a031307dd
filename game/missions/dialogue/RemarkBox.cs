namespace Blastrix;

/// <summary>
/// Shows remarks at the bottom of the screen while the player continues to play. Each line stays for the time needed to read it. A dialogue
/// has precedence; the remark continues after it.
/// </summary>
public class RemarkBox : Component
{
    /// <summary>The bomb button is higher than the others, and reaches into the place above them.</summary>
    const float MinWidth = 4200, ButtonHeight = 330, BombReach = 80;
    const float MinSeconds = 2.5f, CharactersPerSecond = 18, PopSeconds = 0.25f;

    [Authored] SceneObject _look;
    [Authored] Label _text;
    [Authored] Transform _portraitPlace;
    [Authored] AudioSource _chirp;
    DS_DialogueSystem? _dialogues;
    Routine? _showing;
    LoadableReferenceHandlerSceneObject? _picture;
    SceneObject? _portrait;

    /// <summary>In a narrow window it is placed above the buttons, not between them.</summary>
    public static float HeightAt(RectTransform widget) => widget.ParentRect!.Size.X < MinWidth ? ButtonHeight : 0;

    protected override void WhenTicked()
    {
        // The HUD is created before the dialogue system.
        _dialogues ??= GlobalDataSets.TryGetDataSet<DS_DialogueSystem>();
        if (_dialogues is { Remarks.Count: > 0 } && _showing is not { IsEnded: false })
            _showing = StartRoutine(ShowAll(_dialogues.Remarks));
    }

    protected override void WhenDisabled()
    {
        while (_dialogues?.Remarks.TryDequeue(out var remark) == true) remark.IsDialogueSequenceEnded = true;
        Clear();
    }

    IEnumerator ShowAll(Queue<BrixDialogueRequest> remarks)
    {
        for (; remarks.TryPeek(out var remark); remarks.Dequeue()) yield return Show(remark);
        Clear();
    }

    IEnumerator Show(BrixDialogueRequest remark)
    {
        for (remark.CurrentDialogueIndex = 0; !remark.IsDialogueSequenceEnded
            && remark.CurrentLine is { } line; remark.CurrentDialogueIndex++)
        {
            Fill(line);
            for (var left = MinSeconds + line.DialogueText.Length / CharactersPerSecond;
                left > 0 && BrixGameStateProvider.IsPlayerReleased && !remark.IsDialogueSequenceEnded; left -= Clock.Delta)
            {
                while (_dialogues!.ActiveDialogue is not null) yield return Wait.Frame;
                yield return Wait.Frame;
            }
            // If the last line is already visible when the player goes home, the remark counts as read.
            if (!BrixGameStateProvider.IsPlayerReleased && remark.CurrentDialogueIndex + 1 < remark.DialogueSequence.Length)
            {
                remark.IsDialogueSequenceEnded = true;
                yield break;
            }
            line.OnDialogueEnd.InvokeSafe(line);
        }
        remark.Finish();
    }

    void Fill(BrixDialogue line)
    {
        _text.Text = line.DialogueText;
        if (!_look.ActiveSelf)
        {
            _look.SetActive(true);
            var height = HeightAt((RectTransform)transform);
            ((RectTransform)_look.transform).AnchoredPosition = new(height > 0 ? -BombReach : 0, height);
            _look.transform.LocalScale = new(0.8f);
            _look.transform.ScaleTo(1, PopSeconds).Eased(Ease.OutBack);
        }
        _chirp.Play();
        ChangePortrait(line.DialogueImage.RuntimeKeyIsValid() ? line.DialogueImage : null);
    }

    void Clear()
    {
        ChangePortrait(null);
        if (_look.IsAlive()) _look.SetActive(false);
    }

    void ChangePortrait(LoadableReferenceHandlerSceneObject? picture)
    {
        if (_portrait.IsAlive()) _portrait.Destroy();
        _picture?.RequestRelease(this, OnPortraitLoaded);
        _picture = picture;
        picture?.RequestAsset(this, OnPortraitLoaded).Forget();
    }

    void OnPortraitLoaded(SceneObject? blueprint)
    {
        if (blueprint is null || _picture is null) return;
        if (_portrait.IsAlive()) _portrait.Destroy();
        _portrait = Objects.Clone(blueprint, _portraitPlace);
        _portrait.transform.ResetLocalValues();
    }
}
