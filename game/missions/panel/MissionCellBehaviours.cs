namespace Blastrix;

/// <summary>Base class for behaviours that fill a part of a mission's cell when the cell begins.</summary>
public abstract class MissionCellBehaviour : ActorBehaviour
{
    [Authored] DSGetter<DS_MissionDisplay> _displayMission = new();
    [Authored] DSVarGetter<ItemKeyProvider> _itemKey = new();

    protected DS_MissionDisplay Display => _displayMission.Required;
    protected ItemKeyProvider MissionKey => _itemKey.Value;
    protected DS_MissionItem Item => MissionKey.GetDataSet<DS_MissionItem>();
    protected IMission Mission => Item.Mission!;

    protected sealed override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _displayMission.GetDataSet(Actor);
        _itemKey.GetDataSet(Actor);
        Fill();
    }

    protected abstract void Fill();
}

public class ACM_MissionDisplay_SetMissionTexts : MissionCellBehaviour
{
    protected override void Fill()
    {
        Display.RewardText?.Text = Item.Reward!.FormatCount();
        Display.MissionDescriptionTexts.Write(Mission.GetDescription() ?? "");
        Display.MissionNameTexts.Write(Mission.GetName() ?? "");
    }
}

public class ACM_MissionDisplay_SetMissionIcons : MissionCellBehaviour
{
    IconRequester_Images? _iconRequester;

    protected override void Fill() => _iconRequester = Item.Reward!.ShowIcon(Display.RewardImage);

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _iconRequester?.Release();
        _iconRequester = null;
    }
}

public class ACM_MissionDisplay_SetMissionProgress : MissionCellBehaviour
{
    [Authored] string _progressTextPrefix = "";
    [Authored] string _progressTextSuffix = "";

    protected override void Fill()
    {
        var share = Mission.ProgressShare();
        Display.CurrentProgressText.Text = _progressTextPrefix + (share * 100).RoundToInt() + _progressTextSuffix;
        Display.CurrentProgressSlider.SetValue(0, false);
        Display.CurrentProgressSlider.SetValue(Math.Clamp(share, 0, 1), true);
    }
}

/// <summary>Shows the mission's own progress text, such as "3/8".</summary>
public class ACM_MissionDisplay_SetProgressText : MissionCellBehaviour
{
    [Authored] Label _text;

    protected override void Fill() => _text.Text = Mission.GetProgressText() ?? "";
}

/// <summary>Shows the player's depth and that of the object to find.</summary>
public class ACM_MissionDisplay_FindCell : MissionCellBehaviour
{
    [Authored] Label[] _depthText = [];

    protected override void Fill() => _depthText.Write($"{Mission.GetCurrentProgress()}m / {Mission.GetTargetProgress()}m");
}

/// <summary>Shows whether the reward is not earned yet, can be claimed, or is claimed.</summary>
public class ACM_MissionDisplay_MissionClaimControl : MissionCellBehaviour
{
    [Authored] DSGetter<IMissionsClaimedInfoProvider> _claimedInfoProvider = new();
    [Authored] EventField _claimRequest = new();

    protected override void Fill()
    {
        _claimedInfoProvider.GetDataSet(Actor);
        Refresh(default);
        _claimRequest.Register(Actor, Refresh);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _claimRequest.Unregister(Actor, Refresh);
    }

    void Refresh(EventArgs _)
    {
        var (isClaimed, isCompleted) = (_claimedInfoProvider.Required.IsMissionClaimed(MissionKey), Item.IsCompleted);
        Show(Display.Container_MissionRewardNotCollectable, !isClaimed && !isCompleted);
        Show(Display.Container_MissionRewardCollectable, !isClaimed && isCompleted);
        Show(Display.Container_MissionRewardCollected, isClaimed);
    }

    static void Show(SceneObject?[] group, bool isShown)
    {
        foreach (var member in group) member?.SetActive(isShown);
    }
}

/// <summary>Expands and collapses the cell, following its flag. A click on the cell toggles the flag.</summary>
public class ACM_MissionDisplay_CompleteControl : MissionCellBehaviour
{
    [Authored] DSVarGetter<bool> _isDisplayActive = new();
    [Authored] Button _toggle;

    protected override void Fill()
    {
        _isDisplayActive.GetDataSet(Actor);
        _isDisplayActive.Required.onValueChanged += OnIsActiveChanged;
        _toggle.Clicked += Toggle;
        Apply();
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _isDisplayActive.Required.onValueChanged -= OnIsActiveChanged;
        _toggle.Clicked -= Toggle;
    }

    void Toggle() => _isDisplayActive.Required.Value = !_isDisplayActive.Value;
    void OnIsActiveChanged(IDataSetContext? cell, bool was, bool isOpen) => Apply();

    void Apply()
    {
        var isOpen = _isDisplayActive.Value;
        Display.Container_MissionActive.SetActive(isOpen);
        Display.Container_MissionNotActive.SetActive(!isOpen);

        var height = isOpen ? Display.Height_MissionActive : Display.Height_MissionNotActive;
        var element = GetComponent<LayoutElement>()!;
        element.Preferred = element.Minimum = element.Flexible = new(-1, height);
        ((RectTransform)transform).SetSize(1, height);
    }
}
