namespace Blastrix;

/// <summary>The end of the story: the robot meets the unit in front of the core.</summary>
public class Actor_CoreOfEarthArea : StoryChapter
{
    const float TitleSeconds = 5;

    [Authored] TriggerArea2D _triggerArea = null!;
    [Authored] StoryAIModel _aiModel = null!;
    [Authored] BrixDialogue[] _firstMeetDialogues = [], _regularDialogues = [];
    /// <summary>The wide camera, shown while the robot talks.</summary>
    [Authored] SceneObject _camera = null!;
    /// <summary>The music and the sparks. They go on until the run ends.</summary>
    [Authored] SceneObject _finale = null!;
    /// <summary>Stands in front of the core for a moment after the robot's first words there.</summary>
    [Authored] SceneObject _title = null!;

    protected override void OnBegin()
    {
        base.OnBegin();
        _aiModel.sceneObject.SetActive(true);
        _triggerArea.onTriggerEnterEvent += OnEntered;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _triggerArea.onTriggerEnterEvent -= OnEntered;
        _aiModel.OrNull()?.sceneObject.SetActive(false);
        _finale.OrNull()?.SetActive(false);
    }

    protected override void OnReleasedChanged(bool isReleased)
    {
        base.OnReleasedChanged(isReleased);
        if (!isReleased) _finale.SetActive(false);
    }

    void OnEntered(Collider collider, IActor? unit)
    {
        if (!_finale.ActiveSelf) PlayScene(Greet(unit!));
    }

    IEnumerator Greet(IActor unit)
    {
        _finale.SetActive(true);
        KeepFromHeat(unit);
        CallRobot(_aiModel, unit);
        ShowDuringScene(_camera);
        yield return Wait.Seconds(0.5f);
        var wasHere = IsCompleted(StoryFlow.Mission_ReachCore);
        yield return Say(wasHere ? _regularDialogues : [.. _firstMeetDialogues, .. _regularDialogues]);
        Complete(StoryFlow.Mission_ReachCore);
        if (wasHere) yield break;
        ShowDuringScene(_title);
        yield return Wait.Seconds(TitleSeconds);
    }

    // Each burn would flash red over the whole picture. The unit still falls onto the ledge, so it is not held.
    void KeepFromHeat(IActor unit)
    {
        var holders = unit.GetDataSet<DS_Blastrix>().Holders;
        holders.Add(this);
        AtSceneEnd(() => holders.Remove(this));
    }
}
