namespace Blastrix;

/// <summary>Spares the first lessons to players who finished the tutorial of an older version.</summary>
public class SAB_OldTutorialSaveTransfer : AmbrelApplicationBehaviour
{
    const int LastOldStep = 3;

    [Authored] DSVarGetter<int> _oldTutorialIndex = new();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        if (_oldTutorialIndex.Get(null)!.Value <= LastOldStep) return;

        var progress = GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
        progress.InitialStage = InitialTutorialStage.Completed;
        progress.CargoUpgradeUnlocked = true;
        progress.SpecialBombStage = SpecialBombTutorialStage.Completed;
    }
}
