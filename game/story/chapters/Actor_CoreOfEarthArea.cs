namespace Blastrix;

/// <summary>The end of the story: the robot meets the unit at the core.</summary>
public class Actor_CoreOfEarthArea : StoryChapter
{
    const float LandingSeconds = 1, TitleSeconds = 5;

    [Authored] TriggerArea2D _triggerArea;
    [Authored] StoryAIModel _aiModel;
    [Authored] BrixDialogue[] _firstMeetDialogues = [], _regularDialogues = [];
    /// <summary>The wide camera, active while the robot talks.</summary>
    [Authored] SceneObject _camera;
    /// <summary>The music and the sparks. They continue until the run ends. During that time the heat does no damage to the unit.</summary>
    [Authored] SceneObject _finale;
    /// <summary>Visible for a moment after the robot's first words.</summary>
    [Authored] SceneObject _title;
    DS_Blastrix? _sheltered;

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
        EndFinale();
    }

    protected override void OnReleasedChanged(bool isReleased)
    {
        base.OnReleasedChanged(isReleased);
        if (!isReleased) EndFinale();
    }

    void EndFinale()
    {
        _finale.OrNull()?.SetActive(false);
        _sheltered?.Holders.Remove(this);
        _sheltered = null;
    }

    void OnEntered(Collider collider, IActor? unit)
    {
        if (!_finale.ActiveSelf) PlayScene(Greet(unit!));
    }

    IEnumerator Greet(IActor unit)
    {
        _finale.SetActive(true);
        var blastrix = unit.GetDataSet<DS_Blastrix>();
        AtSceneEnd(() => (_sheltered = blastrix).Holders.Add(this)); // after the unit has been let go
        HoldInPlace(unit, "CoreOfEarth");
        // Players who have dug past the river come down beside the ledge.
        var ledge = transform.Position + 0.4f * Vector3.UnitY;
        AtSceneEnd(unit.MovementTransform.MoveTo(ledge, LandingSeconds).Eased(Ease.InOutQuad).Kill);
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
}
