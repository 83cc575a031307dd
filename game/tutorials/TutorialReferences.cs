namespace Blastrix;

/// <summary>The actors of the level's tutorials.</summary>
public class DS_TutorialInGameReferences : DataSet
{
    public Actor InitialTutorialActor;
    public Actor SpecialBombTutorialActor;
    public Actor BlastrixSelectTutorialActor;
}

public class MNF_TutorialInGameReferences : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_TutorialInGameReferences> _tutorialDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _tutorialDataset.InstallField(actor);

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_tutorialDataset];
}

/// <summary>The canvas of the tutorials, and the hand that shows gestures.</summary>
public class DS_TutorialPanelReferences : DataSet
{
    public Canvas TutorialCanvas;
    public AnimationPlayer TutorialHand;
}

public class MNF_TutorialPanelReferences : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_TutorialPanelReferences> _tutorialPanelReferences = new();

    public override void OnInstallManifestData(IActor? actor) => _tutorialPanelReferences.InstallField(actor);

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_tutorialPanelReferences];
}
