namespace Norvane;

/// <summary>The core data of an actor that occupies a slot of its user, such as an ability.</summary>
public class MNF_OccupyingActorCore : MBDataSetManifest
{
    [Authored] DSInstaller<DS_Positioning> _positioning = new();
    [Authored] DSInstaller<UsableActorDataSet> _usableActor = new();
    [Authored] DSInstaller<RelationDataSet> _relation = new();
    [Authored] DSInstaller<SlotOccupierDataSet> _slotOccupier = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _positioning.InstallField(actor);
        _usableActor.InstallField(actor);
        _relation.InstallField(actor);
        _slotOccupier.InstallField(actor);
    }
}

/// <summary>The core data of an ability that consists of one animation.</summary>
[Toolkit]
public class MNF_SingleAnimationAbilityCore : MNF_OccupyingActorCore
{
    [Authored] DSInstaller<FloatVar> _abilityMagnitude = new();
    [Authored] DSInstaller<ClipAnimationDataSet> _clipData = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        base.OnInstallManifestData(actor);
        _abilityMagnitude.InstallField(actor);
        _clipData.InstallField(actor);
    }
}
