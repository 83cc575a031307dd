namespace Blastrix;

/// <summary>The energy cell behind the golem. The player gets it after the robot's dialogue.</summary>
public class Actor_DozidirerEnergyCellControl : StoryChapter
{
    [Authored] ItemKeyProvider _findEnergyCellMission;
    [Authored] SceneObject _energyCellSceneObject;
    [Authored] Trigger2DFilter _trigger;
    [Authored] BrixDialogue[] _dialogues = [];
    /// <summary>The camera, light and sound for the cell.</summary>
    [Authored] SceneObject _spotlight;

    protected override void OnBegin()
    {
        base.OnBegin();
        _energyCellSceneObject.SetActive(!IsCompleted(_findEnergyCellMission));
        _trigger.Register(OnTouched);
    }

    protected override void OnStop()
    {
        base.OnStop();
        _trigger.Unregister(OnTouched);
    }

    void OnTouched(Collider collider, IActor? unit)
    {
        if (!IsCompleted(_findEnergyCellMission)) PlayScene(TakeCell(unit!));
    }

    IEnumerator TakeCell(IActor unit)
    {
        Hold(unit, "EnergyCell");
        ShowDuringScene(_spotlight);
        yield return Wait.Seconds(1);
        yield return Say(_dialogues);
        Complete(_findEnergyCellMission);
        AtSceneEnd(() => _energyCellSceneObject.OrNull()?.SetActive(false));
        DS_GameCloudSyncPersistent.GlobalSingle.RequestUpload(Actor_BasePlanetEnergyCellGateControl.UploadRequest);
        yield return FlyInto(unit, _energyCellSceneObject.transform);
    }
}
