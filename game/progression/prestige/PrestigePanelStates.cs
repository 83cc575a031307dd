namespace Blastrix;

/// <summary>Asks the player to confirm the reset, and starts it behind a dark overlay.</summary>
public class State_PrestigeConfirmPanel : MonoStateComponent
{
    const float CoverSeconds = 1;

    [Authored] Button _prestigeConfirmButton;
    [Authored] Button _prestigeRejectButton;
    [Authored] SceneObject _teleportCover;
    [Authored] RectTransform _rebaseMask;
    [Authored] RectTransform _rebaseBlack;

    protected override void OnEnter()
    {
        base.OnEnter();
        _rebaseBlack.SetSize(0, Screen.Width);
        _rebaseBlack.SetParent(_rebaseMask);
        SetChoosing(true);
        _prestigeConfirmButton.Clicked += Confirm;
        _prestigeRejectButton.Clicked += Reject;
    }

    protected override void OnExit()
    {
        base.OnExit();
        _prestigeConfirmButton.Clicked -= Confirm;
        _prestigeRejectButton.Clicked -= Reject;
    }

    void SetChoosing(bool isChoosing)
    {
        _prestigeConfirmButton.IsInteractable = _prestigeRejectButton.IsInteractable = isChoosing;
        _teleportCover.SetActive(!isChoosing);
    }

    void Reject()
    {
        DS_PrestigeGlobal.GlobalSingle.OnPrestigeDeclined.InvokeSafe();
        ToggleableRequestProvider.OpenPreviousOfGivenToggleable(Actor.ActorID);
    }

    void Confirm()
    {
        DS_PrestigeGlobal.GlobalSingle.OnPrestigeRequested.InvokeSafe();
        SetChoosing(false);
        StartRoutine(StartWhenCovered());
    }

    IEnumerator StartWhenCovered()
    {
        yield return Wait.Seconds(CoverSeconds);
        ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
        GlobalServices.GetService<IPrestigeResetService>().StartPrestigeReset().Forget();
    }
}

/// <summary>Requests the map's reset when the smoke of the explosion covers the screen.</summary>
public class State_PrestigeEffectsPanelControl : MonoStateComponent
{
    const float SecondsToReset = 5;

    [Authored] EventField<ResetMapRequestArgs> _resetMapEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(ResetLater());
        UntilExit(StopAllRoutines);
    }

    IEnumerator ResetLater()
    {
        yield return Wait.Seconds(SecondsToReset);
        _resetMapEvent.Raise(Actor, default);
    }
}

/// <summary>Shows the active map's name and prestige level on a panel.</summary>
public class State_PrestigeMapTexts : MonoStateComponent
{
    [Authored] Label _headline;
    [Authored] Label? _level;
    [Authored] Image _vista;

    protected override void OnEnter()
    {
        base.OnEnter();
        var map = DS_MapLoad.GlobalSingle.ActiveMap!;
        _headline.Text = _headline.Text.Replace("<map_name>", map.GetItemName());
        _level?.Text = $"{GlobalDataSets.GetDataSet<DS_PrestigeGlobalPersistent>().GetMapPrestigeLevel(map)}";
        _vista.Sprite = map.GetDataSet<DS_MapItem>().Vista;
    }
}
