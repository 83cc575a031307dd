/*
 * Keeps the experience bar in step with IPlayerExpService and hides it while DS_PlayerExpGlobal
 * blocks experience gain. OnBegin subscribes to both and draws the first state; from then on the
 * events redraw the level texts, the progress or both, until OnStop unsubscribes.
 */
namespace Blastrix;

/// <summary>Shows the player's level and experience during a run. Hidden while no experience can be gained.</summary>
public class Actor_InGamePlayerExpBar : Actor
{
    [Authored] DSGetter<IPlayerExpService> _playerExpService = DSGetter<IPlayerExpService>.SingleGlobal();
    /// <summary>The first text is the level, the second one the next level.</summary>
    [Authored] DS_InGameProgressBar _expBar = new();
    [Authored] SceneObject _expBarSceneObject;

    static DS_PlayerExpGlobal PlayerExpGlobal => DS_PlayerExpGlobal.GlobalSingle;
    IPlayerExpService Service => _playerExpService.Required;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _playerExpService.GetDataSet(this);
        this.SetDataSet(_expBar);
        this.SetDataSet(new UsableActorDataSet());
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        PlayerExpGlobal.OnExpGainBlockedChanged += OnBlockedChanged;
        Service.OnLevelChanged += OnLevelChanged;
        Service.OnExpCountInLevelChanged += OnExpChanged;
        // The events only report changes, so this call sets the visibility and draws the current
        // values.
        OnBlockedChanged(PlayerExpGlobal.IsExpGainBlocked);
    }

    protected override void OnStop()
    {
        base.OnStop();
        PlayerExpGlobal.OnExpGainBlockedChanged -= OnBlockedChanged;
        Service.OnLevelChanged -= OnLevelChanged;
        Service.OnExpCountInLevelChanged -= OnExpChanged;
    }

    void OnBlockedChanged(bool isBlocked)
    {
        _expBarSceneObject.SetActive(!isBlocked);
        if (isBlocked) return;
        ShowLevel();
        ShowProgress();
    }

    void OnLevelChanged(int oldLevel, int newLevel)
    {
        ShowLevel();
        // Start at 0, so that the bar does not run backwards.
        foreach (var bar in _expBar.Progressors) bar.SetValue(0, animated: false);
        ShowProgress();
    }

    void OnExpChanged(int oldExp, int newExp) => ShowProgress();

    void ShowLevel()
    {
        // PlayerLevel counts from 0: at 0 the texts read 1 and 2. The first text must exist, while
        // the second is optional.
        _expBar.AdditionalTexts[0].Write(Service.PlayerLevel + 1);
        if (_expBar.AdditionalTexts is [_, var next, ..]) next.Write(Service.PlayerLevel + 2);
    }

    void ShowProgress()
    {
        // The cast avoids integer division: 30 of 120 gives 0.25 instead of 0. Experience above
        // the requirement, such as 150 of 120, is capped at a full bar.
        var share = MathF.Min((float)Service.ExpCountInLevel / Service.TotalExpRequirementToNextLevel, 1);
        foreach (var bar in _expBar.Progressors) bar.SetValue(share, animated: true);
    }
}
